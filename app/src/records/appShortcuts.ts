export type KeyCombo = {
  /** The physical key, so that a shortcut stays in its place on every keyboard layout. Null for none. */
  code: string | null;
  altKey?: boolean;
  ctrlKey?: boolean;
  metaKey?: boolean;
  shiftKey?: boolean;
};

/** The label is what the settings show. */
export type AppShortcut = Required<KeyCombo> & { label: string };

const NO_MODIFIERS = { altKey: false, ctrlKey: false, metaKey: false, shiftKey: false };

export const DEFAULT_SHORTCUTS = {
  focusBrainDump: { ...NO_MODIFIERS, code: 'KeyB', label: 'B' },
  toggleSoloMode: { ...NO_MODIFIERS, code: 'KeyP', label: 'P' },
  focusPasteBoard: { ...NO_MODIFIERS, code: 'KeyV', label: 'V' },
  searchPasteBoard: { ...NO_MODIFIERS, code: 'KeyF', metaKey: true, label: 'Cmd + F' },
  toggleFocusTimer: { ...NO_MODIFIERS, code: 'KeyF', label: 'F' },
  prevBoardTab: { ...NO_MODIFIERS, code: 'Tab', shiftKey: true, label: 'Shift + Tab' },
  nextBoardTab: { ...NO_MODIFIERS, code: 'Tab', label: 'Tab' },
} satisfies Record<string, AppShortcut>;
