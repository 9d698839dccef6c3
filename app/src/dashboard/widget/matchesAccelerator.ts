/*
 * Compares a shortcut's text with a keyboard event by bringing both to the same kind of token,
 * such as 'key:b', 'digit:1' or 'code:escape'. The text is split at its plus signs into modifiers
 * and a key, while the event's token comes from its position on the keyboard. They match if the
 * tokens are equal and exactly the wanted modifiers are held.
 */
import { isMacLikePlatform } from '../../bridge/pageHost';

type Key = Pick<KeyboardEvent, 'code' | 'key' | 'altKey' | 'ctrlKey' | 'metaKey' | 'shiftKey'>;

/** Whether the pressed keys match a system-wide shortcut such as `CommandOrControl+Shift+B`. */
export function matchesAccelerator(accelerator: string | null, event: Key): boolean {
  const wanted = { altKey: false, ctrlKey: false, metaKey: false, shiftKey: false };
  let key: string | null = null;
  for (const part of (accelerator ?? '').split('+')) {
    const token = part.trim().toLowerCase();
    // For any other token this is false, and the token is then read as a key.
    const modifier = MODIFIERS[token] ?? (COMMAND_OR_CONTROL.includes(token) && commandKey());
    if (modifier) wanted[modifier] = true;
    else key = normalizeAcceleratorKey(token) ?? key;
  }
  // All four are compared, so an extra Alt prevents a match just as a missing Shift does.
  const modifiers = Object.keys(wanted) as Modifier[];
  return (
    key !== null &&
    key === eventKeyToken(event) &&
    modifiers.every((modifier) => event[modifier] === wanted[modifier])
  );
}

/** Turns the name of a key in a shortcut into a token that can be compared. */
export function normalizeAcceleratorKey(token: unknown): string | null {
  const name = typeof token === 'string' ? token.trim().toLowerCase() : '';
  if (!name) return null;
  if (/^\d$/.test(name)) return `digit:${name}`;
  if (/^f[1-9][0-2]?$/.test(name)) return `code:${name}`;
  const code = NAMED_KEYS[name];
  return code ? `code:${code}` : `key:${name}`;
}

/** The token of a pressed key, by its position, so that shortcuts work with every keyboard layout. */
export function eventKeyToken({ code, key }: Pick<Key, 'code' | 'key'>): string | null {
  // Without a position, the typed character has to do: 'b' becomes 'key:b'.
  if (!code) return normalizeAcceleratorKey(key);
  // 'KeyB' gives 'key:b' and 'Digit1' gives 'digit:1', but 'Numpad1' becomes 'code:numpad1' and so
  // differs from the 1 in a shortcut.
  const [, kind, name] = /^(key|digit)(.+)$/.exec(code.toLowerCase()) ?? [];
  return kind ? `${kind}:${name}` : `code:${code.toLowerCase()}`;
}

type Modifier = 'altKey' | 'ctrlKey' | 'metaKey' | 'shiftKey';

const MODIFIERS: Record<string, Modifier> = {
  command: 'metaKey',
  cmd: 'metaKey',
  meta: 'metaKey',
  super: 'metaKey',
  control: 'ctrlKey',
  ctrl: 'ctrlKey',
  option: 'altKey',
  alt: 'altKey',
  shift: 'shiftKey',
};

const COMMAND_OR_CONTROL = ['commandorcontrol', 'cmdorctrl'];
const commandKey = () => (isMacLikePlatform() ? 'metaKey' : 'ctrlKey');

const NAMED_KEYS: Record<string, string> = {
  space: 'space',
  tab: 'tab',
  enter: 'enter',
  return: 'enter',
  esc: 'escape',
  escape: 'escape',
  backspace: 'backspace',
  delete: 'delete',
  up: 'arrowup',
  down: 'arrowdown',
  left: 'arrowleft',
  right: 'arrowright',
};
