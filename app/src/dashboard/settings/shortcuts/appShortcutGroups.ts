import type { DEFAULT_SHORTCUTS } from '../../../records/appShortcuts';

export type ShortcutAction = keyof typeof DEFAULT_SHORTCUTS;

/** The actions in the order of the settings. */
export const IN_APP_SHORTCUT_GROUPS = [
  { title: 'helpModal.focusClock', actions: ['toggleFocusTimer'] },
  { title: 'brainDump.title', actions: ['focusBrainDump', 'toggleSoloMode'] },
  {
    title: 'helpModal.board',
    actions: ['focusPasteBoard', 'searchPasteBoard', 'prevBoardTab', 'nextBoardTab'],
  },
] as const satisfies { title: string; actions: ShortcutAction[] }[];

/** Actions that the desktop application covers by system-wide shortcuts. */
export const DESKTOP_COVERED_APP_SHORTCUTS: readonly ShortcutAction[] = [
  'toggleFocusTimer',
  'focusBrainDump',
  'focusPasteBoard',
];
