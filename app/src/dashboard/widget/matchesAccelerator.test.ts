/*
 * Checks whole shortcuts against simulated key events, one row for each case. A row gives the
 * shortcut, the platform, the position of the pressed key, the modifiers held and the expected
 * answer. The rows cover extra modifiers, aliases, stray spaces, the number pad and shortcuts
 * without a key.
 */
import { expect, test, vi } from 'vitest';
import { matchesAccelerator } from './matchesAccelerator';

const NONE = { altKey: false, ctrlKey: false, metaKey: false, shiftKey: false };

test.each([
  ['CommandOrControl+Shift+B', 'MacIntel', 'KeyB', 'metaKey shiftKey', true],
  ['CommandOrControl+Shift+B', 'MacIntel', 'KeyB', 'metaKey shiftKey altKey', false],
  ['CommandOrControl+Shift+B', 'Win32', 'KeyB', 'ctrlKey shiftKey', true],
  ['CommandOrControl+Shift+B', 'Win32', 'KeyB', 'metaKey shiftKey', false],
  ['Ctrl+F5', 'Win32', 'F5', 'ctrlKey', true],
  [' alt + esc ', 'Win32', 'Escape', 'altKey', true],
  ['Option+Up', 'MacIntel', 'ArrowUp', 'altKey', true],
  ['Alt+1', 'Win32', 'Digit1', 'altKey', true],
  ['Alt+1', 'Win32', 'Numpad1', 'altKey', false],
  ['Alt+B', 'Win32', '', 'altKey', true],
  ['Shift', 'Win32', 'ShiftLeft', 'shiftKey', false],
  ['', 'Win32', '', '', false],
])('%s on %s, pressed as %s with %s: %s', (accelerator, platform, code, held, matches) => {
  vi.stubGlobal('navigator', { platform });
  // 'metaKey shiftKey' becomes { metaKey: true, shiftKey: true }, which then overrides the false
  // values of NONE.
  const modifiers = Object.fromEntries(held.split(' ').map((modifier) => [modifier, true]));
  // The position of a key counts, not the letter that the keyboard layout gives it.
  const event = { ...NONE, ...modifiers, code, key: code ? 'ß' : 'b' };
  expect(matchesAccelerator(accelerator, event)).toBe(matches);
});
