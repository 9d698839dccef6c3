/*
 * Turns key presses into a shortcut for one row and has it saved. `toggleRecording` picks the row,
 * `useRecordedKeys` reports what is pressed, and `save` ends the recording and shows the result.
 * At most one recording and one status exist at a time, so starting in another row replaces both.
 */
import { useState } from 'react';
import { getDesktopBridge } from '../../bridge/pageHost';
import type { ChangedShortcut } from '../../bridge/requests';
import { useRecordedKeys } from '../../hooks/useRecordedKeys';
import { buildAppShortcut, buildDesktopAccelerator, normalizeKey } from '../../records/pressedKeys';
import type { ShortcutStatus } from '../../ui/ShortcutRow';
import type { ResolvedShortcutRow, ShortcutScope } from './shortcutRows';
import type { DesktopSettings } from './useSettings';

/** Records the next pressed keys as a shortcut, and has the desktop application save it. */
export function useShortcutRecorder({ copy, language, renderSettings }: DesktopSettings) {
  const [recorded, record] = useState<{ id: string; scope: ShortcutScope } | null>(null);
  const [status, showStatus] = useState<(ShortcutStatus & { id: string }) | null>(null);
  const texts = copy.shortcuts;

  const setShortcutStatus = (id: string, message: string, tone: ShortcutStatus['tone'] = '') =>
    showStatus({ id, message, tone });

  // The scope counts as well as the id, so a row that is switched to its other scope no longer
  // appears as recording.
  const isRecording = ({ entry, scope }: ResolvedShortcutRow) =>
    recorded?.id === entry.id && recorded.scope === scope;

  function stopRecording() {
    record(null);
    showStatus(null);
  }

  function toggleRecording(row: ResolvedShortcutRow) {
    const { id } = row.entry;
    if (isRecording(row)) {
      record(null);
      setShortcutStatus(id, texts.recordCancelled);
    } else {
      record({ id, scope: row.scope });
      setShortcutStatus(id, row.scope === 'app' ? texts.recordHintApp : texts.recordHintDesktop);
    }
  }

  const saveDesktopShortcut = (id: string, shortcut: string | null) =>
    save(id, getDesktopBridge()?.settingsUpdateShortcut?.({ id, shortcut, language }));

  const saveAppShortcut = (id: string, shortcut: object | null) =>
    save(id, getDesktopBridge()?.settingsUpdateAppShortcut?.({ id, shortcut, language }));

  async function save(id: string, request?: Promise<ChangedShortcut>) {
    // Ends the recording before the answer arrives, or further keys would be saved as another
    // shortcut.
    record(null);
    setShortcutStatus(id, texts.saving);
    // Without a bridge, or after a rejected request, the answer is empty and the general error
    // text appears below.
    const answer = await request?.catch(() => null);
    // Only one row shows a status, so a recording that was started in another row meanwhile ends.
    record(null);
    // Independent of success: an answer that refuses the shortcut may still carry newer settings.
    if (answer?.state) renderSettings(answer.state);
    if (answer?.success) setShortcutStatus(id, answer.message, 'success');
    else setShortcutStatus(id, answer?.message || texts.failed, 'error');
  }

  useRecordedKeys({
    isRecording: recorded !== null,
    onPress(event) {
      if (!recorded) return;
      const { id, scope } = recorded;
      if (event.key === 'Escape') {
        record(null);
        setShortcutStatus(id, texts.recordCancelled);
      } else if (scope === 'app') {
        const shortcut = buildAppShortcut(event);
        // If the keys don't make a shortcut yet, nothing happens and the recording goes on.
        if (shortcut) void saveAppShortcut(id, shortcut);
      } else {
        const accelerator = buildDesktopAccelerator(event);
        if (accelerator) void saveDesktopShortcut(id, accelerator);
        // A modifier alone is only the beginning of a shortcut.
        else if (normalizeKey(event)) setShortcutStatus(id, texts.needsModifier, 'error');
      }
    },
    onTaken({ accelerator, message }) {
      // Keys may be reported when no row is waiting for them.
      if (!recorded) return;
      // The keys may belong to this very action.
      if (recorded.scope === 'desktop') return void saveDesktopShortcut(recorded.id, accelerator);
      // An in-app shortcut can't take these keys, so the recording ends with the reported message
      // instead of a save.
      record(null);
      setShortcutStatus(recorded.id, message, 'error');
    },
    onLeave: stopRecording,
  });

  return {
    status,
    isRecording,
    toggleRecording,
    stopRecording,
    saveDesktopShortcut,
    saveAppShortcut,
  };
}
