/** The shortcuts that work whichever application is in front, in the order of the settings. */
export const DESKTOP_SHORTCUT_DEFAULTS = {
  mainWindowShortcut: 'Alt+A',
  quickAddShortcut: 'Alt+J',
  quickCaptureShortcut: 'Alt+B',
  focusTimerShortcut: 'Alt+F',
  boardShortcut: 'Alt+V',
  calendarShortcut: 'Alt+C',
  notesShortcut: 'Alt+N',
};

export type DesktopShortcutId = keyof typeof DESKTOP_SHORTCUT_DEFAULTS;
export type DesktopShortcutDefinition = { id: DesktopShortcutId; defaultAccelerator: string };

export const DESKTOP_SHORTCUT_DEFINITIONS = Object.entries(DESKTOP_SHORTCUT_DEFAULTS).map(
  ([id, defaultAccelerator]) => ({ id, defaultAccelerator }) as DesktopShortcutDefinition,
);
