import type { AppShortcutSetting, DesktopShortcut, SettingsState } from '../../bridge/requests';

export type ShortcutScope = 'desktop' | 'app';

type RowIds = { key: string; desktopId?: string; appId?: string };

/** If a row has both ids, the user chooses whether its shortcut works everywhere or only here. */
export const SHORTCUT_ROWS: readonly RowIds[] = [
  { key: 'main-window', desktopId: 'mainWindowShortcut' },
  { key: 'quick-add', desktopId: 'quickAddShortcut' },
  { key: 'brain-dump', desktopId: 'quickCaptureShortcut', appId: 'focusBrainDump' },
  { key: 'focus-timer', desktopId: 'focusTimerShortcut', appId: 'toggleFocusTimer' },
  { key: 'board-input', desktopId: 'boardShortcut', appId: 'focusPasteBoard' },
  { key: 'calendar', desktopId: 'calendarShortcut' },
  { key: 'notes', desktopId: 'notesShortcut' },
  { key: 'solo-mode', appId: 'toggleSoloMode' },
  { key: 'search-board', appId: 'searchPasteBoard' },
  { key: 'prev-board-tab', appId: 'prevBoardTab' },
  { key: 'next-board-tab', appId: 'nextBoardTab' },
];

export type ResolvedShortcutRow =
  { scope: 'desktop'; entry: DesktopShortcut } | { scope: 'app'; entry: AppShortcutSetting };

/** Finds the stored shortcut of a row. Null if the desktop application does not know it. */
export function getResolvedShortcutRow(
  { desktopId, appId }: RowIds,
  { shortcuts, appShortcuts = [] }: SettingsState,
  scope: unknown,
): ResolvedShortcutRow | null {
  const desktop = shortcuts.find(({ id }) => id === desktopId);
  const app = appShortcuts.find(({ id }) => id === appId);
  if (app && (scope === 'app' || !desktop)) return { scope: 'app', entry: app };
  return desktop ? { scope: 'desktop', entry: desktop } : null;
}
