/** The shortcuts that work while any application is in front, in the order of the settings. */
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

/** Null for an unknown id, since a page may send any text. */
export const getShortcutDefinition = (id: unknown): DesktopShortcutDefinition | null =>
  DESKTOP_SHORTCUT_DEFINITIONS.find((definition) => definition.id === id) ?? null;

/** Null for a shortcut that is switched off. Only the system can tell whether a text names valid keys. */
export function normalizeShortcutAccelerator(value: unknown, fallback: string): string | null {
  if (value == null) return null;
  if (typeof value !== 'string') return fallback;
  const accelerator = value.trim();
  return accelerator && accelerator !== 'none' ? accelerator : null;
}
