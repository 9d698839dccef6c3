import type { AppShortcut } from './appShortcuts';

type PressedKey = Pick<
  KeyboardEvent,
  'code' | 'key' | 'altKey' | 'ctrlKey' | 'metaKey' | 'shiftKey'
>;

/** Turns a pressed key into a shortcut that works within the pages. */
export function toAppShortcut(event: PressedKey): AppShortcut {
  const { code, altKey, ctrlKey, metaKey, shiftKey } = event;
  const modifiers = [altKey && 'Alt', ctrlKey && 'Ctrl', metaKey && 'Cmd', shiftKey && 'Shift'];
  const label = [...modifiers.filter(Boolean), keyName(event)].join(' + ');
  return { code, altKey, ctrlKey, metaKey, shiftKey, label };
}

/** The same shortcut, labelled with the names that the desktop application's settings use. */
export function buildAppShortcut(event: PressedKey): AppShortcut | null {
  const name = normalizeKey(event);
  const { code, altKey, ctrlKey, metaKey, shiftKey } = event;
  if (!name || !code) return null;
  const modifiers = [metaKey && 'Cmd', ctrlKey && 'Ctrl', altKey && 'Alt', shiftKey && 'Shift'];
  const label = [...modifiers.filter(Boolean), name].join(' + ');
  return { code, altKey, ctrlKey, metaKey, shiftKey, label };
}

/**
 * Turns a pressed key into a shortcut that works in the whole system. Null for keys that other programs
 * need.
 */
export function buildDesktopAccelerator(event: PressedKey): string | null {
  const name = normalizeKey(event);
  if (!name) return null;
  const modifiers = [
    (event.metaKey || event.ctrlKey) && 'CommandOrControl',
    event.shiftKey && 'Shift',
    event.altKey && 'Alt',
  ].filter(Boolean);
  if (!modifiers.length && !/^F([1-9]|1\d|2[0-4])$/.test(name)) return null;
  return [...modifiers, name].join('+');
}

/** The name of a key in a shortcut. Null while only modifiers are pressed. */
export function normalizeKey(event: PressedKey): string | null {
  const name = ACCELERATOR_KEYS[event.key] ?? keyName(event);
  return UNFINISHED.includes(name) ? null : name;
}

/** Keys for characters are named by their place, since the written character depends on the modifiers. */
function keyName({ code, key }: PressedKey): string {
  const [, sign = SIGNS[code]] = /^(?:Key|Digit)(.)$/.exec(code) ?? [];
  return sign ?? (key.length === 1 ? key.toUpperCase() : key);
}

const SIGNS: Record<string, string> = {
  BracketLeft: '[',
  BracketRight: ']',
  Semicolon: ';',
  Quote: "'",
  Comma: ',',
  Period: '.',
  Slash: '/',
  Backslash: '\\',
  Backquote: '`',
  Minus: '-',
  Equal: '=',
};

const UNFINISHED = ['Meta', 'Shift', 'Alt', 'Control', 'CapsLock', 'Dead', 'Process'];

const ACCELERATOR_KEYS: Record<string, string> = {
  ' ': 'Space',
  // With Alt, a Mac writes a non-breaking space.
  '\u00a0': 'Space',
  Spacebar: 'Space',
  // The character "+" separates the keys of a shortcut.
  '+': 'Plus',
  Escape: 'Esc',
  ArrowUp: 'Up',
  ArrowDown: 'Down',
  ArrowLeft: 'Left',
  ArrowRight: 'Right',
};
