/*
 * Shows a searchable list of all shortcuts and lets the user record, clear and restore them. There
 * are two kinds: in-app shortcuts are kept in the preferences, while system-wide ones exist in the
 * desktop application and are changed through useDesktopShortcuts. Each kind has its own recording
 * state, but a single useRecordedKeys receives the presses for both and passes each one to the row
 * it belongs to. If both kinds are recording, the system-wide row gets the first valid press.
 */
import { RotateCcwIcon } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useRecordedKeys } from '../../../hooks/useRecordedKeys';
import { DEFAULT_SHORTCUTS } from '../../../records/appShortcuts';
import { buildDesktopAccelerator, toAppShortcut } from '../../../records/pressedKeys';
import { Collapsible } from '../../../ui/Collapsible';
import { ModuleHeaderButton } from '../../../ui/ModuleHeaderButton';
import { SearchField } from '../../../ui/SearchField';
import { ShortcutRow, type ShortcutStatus } from '../../../ui/ShortcutRow';
import type { Preferences } from '../../usePreferences';
import {
  DESKTOP_COVERED_APP_SHORTCUTS,
  IN_APP_SHORTCUT_GROUPS,
  type ShortcutAction,
} from './appShortcutGroups';
import { useDesktopShortcuts } from './useDesktopShortcuts';

type ShortcutSettingsProps = Pick<Preferences, 'shortcuts' | 'setShortcuts'> & {
  /**
   * Used for the labels of the restore buttons, for restoring one action and for restoring all.
   */
  defaultShortcuts?: typeof DEFAULT_SHORTCUTS;
};

export function ShortcutSettings({
  shortcuts,
  setShortcuts,
  defaultShortcuts = DEFAULT_SHORTCUTS,
}: ShortcutSettingsProps) {
  const { t } = useTranslation();
  const desktop = useDesktopShortcuts();
  const [search, setSearch] = useState('');
  // The in-app action that waits for keys. Together with recordedId below it forms the recording
  // state: each is null when idle, and both can be set at once.
  const [recordedAction, recordAction] = useState<ShortcutAction | null>(null);
  const [recordedId, recordId] = useState<string | null>(null);
  // The message for an in-app action whose keys were taken, kept with the action so that it
  // appears in that row alone.
  const [refusal, refuse] = useState<(ShortcutStatus & { action: ShortcutAction }) | null>(null);

  const stopRecording = () => {
    recordAction(null);
    recordId(null);
    refuse(null);
  };
  // Ends any recording before the change is sent, so later presses are not caught. A null
  // accelerator clears the shortcut.
  const submit = (id: string, accelerator: string | null) => {
    stopRecording();
    desktop.submit(id, accelerator);
  };
  // Replaces one entry and keeps the others. The updater form starts from the latest stored set,
  // so an earlier change that is not rendered yet is not lost.
  const setShortcut = (action: ShortcutAction, shortcut: Preferences['shortcuts'][string]) => {
    refuse(null);
    setShortcuts((stored) => ({ ...stored, [action]: shortcut }));
  };

  const getRowTexts = (shortcut: string) => ({
    none: t('settings.noShortcut'),
    recording: t('settings.waitingRecord'),
    clear: t('settings.clearShortcut'),
    restore: t('helpModal.restoreDefaultShortcut', { shortcut }),
  });

  useRecordedKeys({
    isRecording: recordedId !== null || recordedAction !== null,
    // A system-wide recording is served first and ends the handling of that press. An in-app
    // recording gets the press only when recordedId is null.
    onPress(event) {
      if (recordedId !== null) {
        const accelerator = buildDesktopAccelerator(event);
        // Here Escape cancels, and it is checked before the accelerator so that it can't be
        // submitted. For an in-app action Escape is a key like any other.
        if (event.key === 'Escape') {
          recordId(null);
          desktop.setStatus(recordedId, t('helpModal.desktopShortcutRecordCancelled'));
        } else if (accelerator) {
          recordId(null);
          desktop.submit(recordedId, accelerator);
        } else {
          // The recording stays on after this message, so the user can try other keys at once.
          desktop.setStatus(recordedId, t('helpModal.desktopShortcutNeedsModifier'), 'error');
        }
      } else if (recordedAction !== null && !MODIFIER_KEYS.includes(event.key)) {
        // A modifier alone is skipped, because it is pressed before the actual key: for Shift +
        // Tab the first press is ignored, and the second one is recorded with Shift held.
        recordAction(null);
        setShortcut(recordedAction, toAppShortcut(event));
      }
    },
    onTaken({ accelerator, message }) {
      // The keys may belong to this very action.
      if (recordedId !== null) return submit(recordedId, accelerator);
      // The order matters, as stopRecording also clears the refusal. recordedAction still has its
      // value in the next line, because state changes appear with the next render.
      stopRecording();
      if (recordedAction !== null) refuse({ action: recordedAction, message, tone: 'error' });
    },
    onLeave: stopRecording,
  });

  // Searches all texts as one string in lower case: ' TAB ' becomes 'tab' and is found in 'next
  // tag tab'. An undefined text joins as an empty one, and an empty search finds everything.
  const isFound = (...texts: (string | undefined)[]) =>
    texts.join(' ').toLowerCase().includes(search.trim().toLowerCase());
  const desktopRows = desktop.shortcuts.filter(({ title, description, label, defaultLabel }) =>
    isFound(title, description, label, defaultLabel),
  );
  // In the desktop application, actions covered by a system-wide shortcut are left out. Groups
  // without a match disappear, whereas the system-wide group stays and says that nothing matches.
  const appGroups = IN_APP_SHORTCUT_GROUPS.map(({ title, actions }) => ({
    title,
    actions: actions.filter(
      (action) =>
        !(desktop.isDesktop && DESKTOP_COVERED_APP_SHORTCUTS.includes(action)) &&
        isFound(t(`helpModal.commands.${action}`), shortcuts[action]?.label),
    ),
  })).filter(({ actions }) => actions.length > 0);

  return (
    <Collapsible
      className="mt-8 rounded-inner border border-line bg-surface px-5 py-2 max-md:hidden"
      onToggle={({ currentTarget }) => {
        // Otherwise a row that is no longer visible would go on catching keys.
        if (!currentTarget.open) stopRecording();
      }}
      label={
        <>
          <span className="font-semibold">{t('helpModal.shortcutsTitle')}</span>
          <span className="ms-3 font-normal text-muted text-note group-open/collapsible:hidden">
            {t('helpModal.shortcutsExpand')}
          </span>
        </>
      }
    >
      <p className="text-muted text-note">{t('helpModal.shortcutsDesc')}</p>
      <div className="my-4 flex items-center gap-2">
        <SearchField
          value={search}
          onChange={setSearch}
          placeholder={t('helpModal.shortcutsSearch')}
          className="max-w-sm flex-1"
        />
        <ModuleHeaderButton
          title={t('settings.restoreDefaults')}
          onClick={() => {
            // A running recording could overwrite a restored shortcut with the next press. Only
            // the in-app shortcuts are restored here, the system-wide ones keep their keys.
            stopRecording();
            setShortcuts(defaultShortcuts);
          }}
        >
          <RotateCcwIcon />
        </ModuleHeaderButton>
      </div>
      <div className="gap-10 md:columns-2">
        {desktop.isDesktop && (
          <ShortcutGroup
            title={t('helpModal.desktopShortcuts')}
            hint={
              desktopRows.length
                ? t('helpModal.desktopShortcutsDesc')
                : t('helpModal.noMatchingShortcuts')
            }
          >
            {desktopRows.map((shortcut) => (
              <ShortcutRow
                key={shortcut.id}
                title={shortcut.title}
                description={shortcut.description}
                status={
                  desktop.statuses[shortcut.id] ??
                  (shortcut.problem ? { message: shortcut.problem, tone: 'error' } : undefined)
                }
                keys={shortcut.accelerator && shortcut.label}
                isRecording={shortcut.id === recordedId}
                texts={getRowTexts(shortcut.defaultLabel)}
                onRecord={() => {
                  stopRecording();
                  desktop.setStatus(shortcut.id);
                  // recordedId is still the value from before stopRecording, so a second press on
                  // the recording row just stops it, and a press on another row moves the
                  // recording there.
                  if (shortcut.id !== recordedId) recordId(shortcut.id);
                }}
                onClear={() => submit(shortcut.id, null)}
                onRestore={
                  shortcut.id === recordedId
                    ? undefined
                    : () => submit(shortcut.id, shortcut.defaultAccelerator)
                }
              />
            ))}
          </ShortcutGroup>
        )}
        {appGroups.map(({ title, actions }) => (
          <ShortcutGroup key={title} title={t(title)}>
            {actions.map((action) => (
              <ShortcutRow
                key={action}
                title={t(`helpModal.commands.${action}`)}
                status={refusal?.action === action ? refusal : undefined}
                keys={shortcuts[action]?.code ? shortcuts[action].label : null}
                isRecording={action === recordedAction}
                texts={getRowTexts(defaultShortcuts[action].label)}
                onRecord={() => {
                  // Leaves recordedId alone, so a system-wide recording goes on beside this one. A
                  // second press on the same row ends its recording.
                  refuse(null);
                  recordAction(action === recordedAction ? null : action);
                }}
                onClear={() => setShortcut(action, { code: null, label: t('settings.noShortcut') })}
                onRestore={
                  action === recordedAction
                    ? undefined
                    : () => setShortcut(action, defaultShortcuts[action])
                }
              />
            ))}
          </ShortcutGroup>
        ))}
      </div>
    </Collapsible>
  );
}

type ShortcutGroupProps = { title: string; hint?: string; children: ReactNode };

/**
 * The section is not split between the two columns, so a title stays with its rows.
 */
function ShortcutGroup({ title, hint, children }: ShortcutGroupProps) {
  return (
    <section className="mb-6 break-inside-avoid">
      <h4 className="font-semibold text-muted text-note">{title}</h4>
      {hint && <p className="mt-0.5 text-hint text-muted">{hint}</p>}
      <ul className="divide-y divide-line">{children}</ul>
    </section>
  );
}

/**
 * Values of event.key for presses that can't be an in-app shortcut on their own.
 */
const MODIFIER_KEYS = ['Alt', 'Control', 'Meta', 'Shift'];
