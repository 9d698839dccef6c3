/*
 * Each row is read once as on a Mac in English and once as on Windows in Chinese, so one table
 * covers symbols, words and missing shortcuts.
 */
import { expect, test } from 'vitest';
import { formatShortcutLabel } from './shortcut-label';

test.each([
  [null, 'None', '无'],
  [' none ', 'None', '无'],
  ['Alt+A', '⌥A', 'Alt+A'],
  ['CommandOrControl+Shift+B', '⌘⇧B', 'Ctrl+Shift+B'],
  ['Control+k', '^K', 'Ctrl+K'],
  ['Super+Space', '⌃SPACE', 'Win+SPACE'],
])('%s reads as on each platform', (accelerator, onMac, onWindows) => {
  expect(formatShortcutLabel(accelerator, 'en', 'darwin')).toBe(onMac);
  expect(formatShortcutLabel(accelerator, 'zh-CN', 'win32')).toBe(onWindows);
});
