/*
 * Asks the desktop bridge for its settings, applies the language and remembers the shortcut that
 * belongs to this type of widget. Key presses are compared with that shortcut, and a match is sent
 * back to the bridge under the same id. Until the answer arrives the shortcut is null, which
 * matches no key.
 */
import { useEffect, useState } from 'react';
import { getDesktopBridge } from '../../bridge/pageHost';
import type { WidgetType } from '../../bridge/widgets';
import { useKeyDown } from '../../hooks/useKeyDown';
import { setLanguage } from '../../services/i18n';
import { normalizeUiLanguage } from '../../utils/language';
import { matchesAccelerator } from './matchesAccelerator';

/** Adopts the language of the desktop application, and makes the widget's shortcut work inside it. */
export function useDesktopSettings(type: WidgetType) {
  const [accelerator, setAccelerator] = useState<string | null>(null);
  const id = SHORTCUT_IDS[type];

  useEffect(() => {
    getDesktopBridge()
      ?.settingsGetState?.()
      .then((answer) => {
        if (!('shortcuts' in answer)) return;
        setLanguage(normalizeUiLanguage(answer.language));
        const shortcut = answer.shortcuts.find((shortcut) => shortcut.id === id);
        setAccelerator(shortcut?.accelerator ?? null);
      });
  }, [id]);

  const press = (event: KeyboardEvent) => {
    const run = getDesktopBridge()?.desktopRunShortcutAction;
    // A key held down runs the action only once. Keys that don't match leave here untouched and
    // still reach the module.
    if (!run || event.repeat || !matchesAccelerator(accelerator, event)) return;
    event.preventDefault();
    event.stopPropagation();
    run({ id });
  };
  useKeyDown(press, { capture: true });
}

const SHORTCUT_IDS: Record<WidgetType, string> = {
  notes: 'notesShortcut',
  brainDump: 'quickCaptureShortcut',
  board: 'boardShortcut',
  calendar: 'calendarShortcut',
  focus: 'focusTimerShortcut',
};
