export type KeyCombo = {
  /**
   * The physical key, so that a shortcut stays at its place on every keyboard layout. Null if the
   * action has no shortcut.
   */
  code: string | null;
  altKey?: boolean;
  ctrlKey?: boolean;
  metaKey?: boolean;
  shiftKey?: boolean;
};

/** A shortcut with the text that the settings show for it. */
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
