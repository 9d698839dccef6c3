import { expect, test } from 'vitest';
import { buildAppShortcut, buildDesktopAccelerator, toAppShortcut } from './pressedKeys';

const MODIFIERS = { Alt: 'altKey', Ctrl: 'ctrlKey', Cmd: 'metaKey', Shift: 'shiftKey' } as const;

/**
 * Reads a text like `Ctrl Alt KeyK k`: the held keys, the physical key and the character that it
 * writes.
 */
function press(keys: string) {
  const [, held = '', code = '', key = ''] = /^(.*?)(\S+) (\S+| )$/.exec(keys) ?? [];
  const event = { code, key, altKey: false, ctrlKey: false, metaKey: false, shiftKey: false };
  for (const [name, flag] of Object.entries(MODIFIERS)) event[flag] = held.includes(name);
  return event;
}

test.each([
  ['Cmd Shift KeyK K', 'CommandOrControl+Shift+K', 'Cmd + Shift + K'],
  ['Ctrl Alt Digit5 5', 'CommandOrControl+Alt+5', 'Alt + Ctrl + 5', 'Ctrl + Alt + 5'],
  // With Alt, a Mac writes other characters.
  ['Alt KeyB ∫', 'Alt+B', 'Alt + B'],
  ['Alt KeyN Dead', 'Alt+N', 'Alt + N'],
  ['Alt Quote Dead', "Alt+'", "Alt + '"],
  ['Alt Semicolon …', 'Alt+;', 'Alt + ;'],
  ['Alt BracketLeft “', 'Alt+[', 'Alt + ['],
  ['Alt Slash ÷', 'Alt+/', 'Alt + /'],
  ['Ctrl Space  ', 'CommandOrControl+Space', 'Ctrl +  ', 'Ctrl + Space'],
  ['Ctrl Escape Escape', 'CommandOrControl+Esc', 'Ctrl + Escape', 'Ctrl + Esc'],
  ['Shift ArrowUp ArrowUp', 'Shift+Up', 'Shift + ArrowUp', 'Shift + Up'],
  ['Shift Digit2 @', 'Shift+2', 'Shift + 2'],
  ['Shift Slash ?', 'Shift+/', 'Shift + /'],
  ['Ctrl BracketRight +', 'CommandOrControl+Plus', 'Ctrl + ]', 'Ctrl + Plus'],
  ['F5 F5', 'F5', 'F5'],
  // A shortcut for the whole system needs a modifier, since other programs need the key itself.
  ['KeyK k', null, 'K'],
  // While an input method is used, the written character is unknown.
  ['KeyK Process', null, 'K'],
  ['Tab Tab', null, 'Tab'],
  ['F25 F25', null, 'F25'],
  ['Shift ShiftLeft Shift', null, 'Shift + Shift', null],
])('%s', (keys, accelerator, label, desktopLabel: string | null = label) => {
  const pressed = { ...press(keys), key: undefined };
  expect(buildDesktopAccelerator(press(keys))).toBe(accelerator);
  expect(toAppShortcut(press(keys))).toEqual({ ...pressed, label });
  const shortcut = desktopLabel && { ...pressed, label: desktopLabel };
  expect(buildAppShortcut(press(keys))).toEqual(shortcut);
});
