/*
 * Splits a normalized shortcut into its keys, names each one for the platform and joins them
 * again, with plus signs everywhere but on macOS. CommandOrControl+Shift+B thus becomes ⌘⇧B or
 * Ctrl+Shift+B.
 */
import { normalizeShortcutAccelerator } from '../shortcuts/desktop-shortcut-definitions';
import { getDesktopUiStrings } from '../texts/desktop-locale';

/** Writes a shortcut like the platform's own menus do. */
export function formatShortcutLabel(
  accelerator: string | null,
  locale: unknown,
  platform: NodeJS.Platform,
): string {
  const keys = normalizeShortcutAccelerator(accelerator, '')?.split('+').filter(Boolean);
  // No keys at all means that no shortcut is set, which has a text of its own.
  if (!keys) return getDesktopUiStrings(locale).messages.shortcutNone;
  const isMac = platform === 'darwin';
  const names = isMac ? MAC_NAMES : OTHER_NAMES;
  // Keys without a name here are put in capitals: k becomes K, and Space becomes SPACE.
  return keys.map((key) => names[key] ?? key.toUpperCase()).join(isMac ? '' : '+');
}

const MAC_NAMES: Record<string, string> = {
  CommandOrControl: '⌘',
  Command: '⌘',
  Cmd: '⌘',
  Control: '^',
  Ctrl: '^',
  Shift: '⇧',
  Alt: '⌥',
  Option: '⌥',
  Super: '⌃',
};

const OTHER_NAMES: Record<string, string> = {
  CommandOrControl: 'Ctrl',
  Command: 'Ctrl',
  Cmd: 'Ctrl',
  Control: 'Ctrl',
  Ctrl: 'Ctrl',
  Shift: 'Shift',
  Alt: 'Alt',
  Option: 'Alt',
  Super: 'Win',
};
