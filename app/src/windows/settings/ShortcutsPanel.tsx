/*
 * Lists the shortcuts and lets the user record, clear or restore each one. A row can have a
 * desktop entry, an app entry or both; the stored scope and the settings state decide which entry
 * is shown. That resolved entry then supplies the labels, the id and the save function, so
 * everything in a row acts on the same shortcut. Recording and saving are done by
 * `useShortcutRecorder`, whose status comes back to the row with the matching id.
 */
import { RotateCcwIcon } from 'lucide-react';
import { useStickyState } from '../../hooks/useStickyState';
import { Badge } from '../../ui/Badge';
import { Card } from '../../ui/Card';
import { EmptyState } from '../../ui/EmptyState';
import { SegmentedControl } from '../../ui/SegmentedControl';
import { ShortcutRow } from '../../ui/ShortcutRow';
import { isRecord } from '../../utils/isRecord';
import {
  getResolvedShortcutRow,
  type ResolvedShortcutRow,
  SHORTCUT_ROWS,
  type ShortcutScope,
} from './shortcutRows';
import type { DesktopSettings } from './useSettings';
import { useShortcutRecorder } from './useShortcutRecorder';

/** The shortcuts for all applications and for this one alone. */
export function ShortcutsPanel({ settings }: { settings: DesktopSettings }) {
  // Maps a row's key to the chosen scope. Rows without a choice pass undefined on to
  // `getResolvedShortcutRow`.
  const [stored, storeScopes] = useStickyState<Record<string, ShortcutScope>>(
    {},
    'nefo-desktop-settings-shortcut-scope-map',
  );
  // Stored data can have any shape, and reading a key from `null` would throw.
  const scopes = isRecord(stored) ? stored : {};
  const recorder = useShortcutRecorder(settings);
  const { saveAppShortcut, saveDesktopShortcut } = recorder;
  const texts = settings.copy.shortcuts;

  // An empty array makes `flatMap` drop the row, so those that cannot be resolved disappear
  // instead of showing blanks.
  const rows = SHORTCUT_ROWS.flatMap((row) => {
    const resolved =
      settings.settingsState &&
      getResolvedShortcutRow(row, settings.settingsState, scopes[row.key]);
    return resolved ? { ...row, resolved } : [];
  });
  // Must stay below the hooks, which have to run on every render. It also covers a state that is
  // absent.
  if (!rows.length) return <EmptyState title={texts.noMatch} />;

  return (
    <Card className="py-2">
      <ul className="divide-y divide-line">
        {rows.map(({ key, desktopId, appId, resolved }) => {
          const { scope, entry } = resolved;
          // The two scopes of a row have different ids. A recorder message therefore shows only
          // while its own scope is selected, and takes precedence over the stored problem.
          const { id, label } = entry;
          // Labels in `NO_KEYS` are passed as `null` keys, yet the label itself still serves as
          // the text for "none". Restoring tests `resolved.scope` rather than `scope`, because
          // only that lets TypeScript tell which default the entry has.
          return (
            <ShortcutRow
              key={key}
              title={entry.title}
              description={entry.description}
              status={recorder.status?.id === id ? recorder.status : getProblem(entry)}
              keys={NO_KEYS.includes(label) ? null : label}
              isRecording={recorder.isRecording(resolved)}
              texts={{
                none: label || '无',
                recording: texts.recording,
                recordingHint: scope === 'app' ? texts.recordHintApp : texts.recordHintDesktop,
                clear: '清除快捷键',
                restore: (
                  <>
                    <RotateCcwIcon className="me-1 inline size-3" />
                    {entry.defaultLabel}
                  </>
                ),
                restoreHint: texts.restoreTitle,
              }}
              onRecord={() => recorder.toggleRecording(resolved)}
              onClear={() => (scope === 'app' ? saveAppShortcut : saveDesktopShortcut)(id, null)}
              onRestore={() =>
                resolved.scope === 'app'
                  ? saveAppShortcut(id, resolved.entry.defaultShortcut)
                  : saveDesktopShortcut(id, resolved.entry.defaultAccelerator)
              }
            >
              <div className="w-57 shrink-0">
                {desktopId && appId ? (
                  <SegmentedControl
                    label={entry.title}
                    value={scope}
                    onChange={(chosen) => {
                      // Stop first: the recording belongs to the entry that is about to be
                      // replaced in this row.
                      recorder.stopRecording();
                      // Spreading the checked `scopes` keeps the choices of the other rows.
                      storeScopes({ ...scopes, [key]: chosen });
                    }}
                    options={[
                      { value: 'desktop', label: texts.rowScopeDesktop },
                      { value: 'app', label: texts.rowScopeApp },
                    ]}
                  />
                ) : (
                  <Badge>{scope === 'app' ? texts.scopeChipApp : texts.scopeChipDesktop}</Badge>
                )}
              </div>
            </ShortcutRow>
          );
        })}
      </ul>
    </Card>
  );
}

/**
 * Not every kind of entry has a `problem`, hence the `in` test. An empty one counts as none.
 */
const getProblem = (entry: ResolvedShortcutRow['entry']) =>
  'problem' in entry && entry.problem
    ? ({ message: entry.problem, tone: 'error' } as const)
    : undefined;

/** The labels for an action without a shortcut. */
const NO_KEYS = ['', '无', 'None'];
