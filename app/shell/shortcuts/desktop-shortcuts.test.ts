import { expect, test } from 'vitest';
import { DEFAULT_DESKTOP_PREFERENCES, type DesktopPreferences } from '../files/desktop-preferences';
import type { Shell } from '../main/shell';
import { createPlayedSystem } from '../runtime/chromium/playedSystem';
import { DESKTOP_SHORTCUT_DEFAULTS } from './desktop-shortcut-definitions';
import { createDesktopShortcuts } from './desktop-shortcuts';

const DEFAULTS = Object.values(DESKTOP_SHORTCUT_DEFAULTS);
const UNAVAILABLE =
  'This shortcut is unavailable right now. Another app or the system may already be using it.';

function openShortcuts(stored: object = {}, canWrite = true) {
  const { runtime, hand } = createPlayedSystem({
    displays: [],
    isDark: false,
    keyFile: '',
    onQuit() {},
  });
  let preferences = { ...DEFAULT_DESKTOP_PREFERENCES, ...stored };
  const shell = {
    runtime: { ...runtime, application: { locale: 'en-US' } },
    readDesktopPreferences: () => preferences,
    writeDesktopPreferences(changed: DesktopPreferences) {
      if (canWrite) preferences = changed;
      return canWrite;
    },
    getDesktopSettingsState: () => ({}),
    runDesktopShortcutAction: async () => true,
    refreshTrayMenu() {},
    notifySettingsWindow() {},
  };
  const shortcuts = createDesktopShortcuts(shell as unknown as Shell);
  async function listWorking(accelerators: readonly string[]) {
    const works = await Promise.all(accelerators.map(hand.press));
    return accelerators.filter((_accelerator, index) => works[index]);
  }
  return { ...shortcuts, refuse: hand.refuse, listWorking };
}

test.each<[string, unknown, unknown, object, string | null]>([
  ['other keys', 'boardShortcut', ' Alt+X ', { success: true, changed: true }, 'Alt+X'],
  [
    'the same keys',
    'boardShortcut',
    'Alt+V',
    { success: true, changed: false, message: 'Shortcut unchanged.' },
    'Alt+V',
  ],
  ['no keys', 'boardShortcut', null, { success: true, changed: true }, null],
  ['the word for none', 'boardShortcut', ' none ', { success: true, changed: true }, null],
  ['what is no text', 'boardShortcut', 7, { success: true, changed: false }, 'Alt+V'],
  [
    'keys that another one has',
    'boardShortcut',
    'Alt+B',
    { success: false, message: 'This shortcut is already assigned to "Brain Dump".' },
    'Alt+V',
  ],
  [
    'keys that another program has',
    'boardShortcut',
    'Alt+K',
    { success: false, message: UNAVAILABLE },
    'Alt+V',
  ],
  [
    'a text that names no keys',
    'boardShortcut',
    'Board',
    { success: false, message: UNAVAILABLE },
    'Alt+V',
  ],
  [
    'an unknown id',
    'constructor',
    'Alt+X',
    { success: false, message: 'Shortcut not found.' },
    'Alt+V',
  ],
])('with %s, all shortcuts work as the file says', async (_case, id, keys, answer, board) => {
  const shortcuts = openShortcuts();
  shortcuts.refuse('Alt+K');
  shortcuts.registerGlobalShortcuts();
  expect(shortcuts.updateDesktopShortcut(id, keys)).toMatchObject(answer);
  expect(shortcuts.getDesktopShortcutAccelerator('boardShortcut')).toBe(board);
  const others = DEFAULTS.filter((accelerator) => accelerator !== 'Alt+V');
  const expected = board ? [...others, board] : others;
  expect(await shortcuts.listWorking([...others, 'Alt+V', 'Alt+X'])).toEqual(expected);
});

test('keys that cannot be saved are not taken', async () => {
  const shortcuts = openShortcuts({}, false);
  const answer = shortcuts.updateDesktopShortcut('boardShortcut', 'Alt+X', 'zh-CN');
  expect(answer.message).toBe('这个快捷键当前不可用，可能已经被系统或其他应用占用。');
  expect(await shortcuts.listWorking([...DEFAULTS, 'Alt+X'])).toEqual(DEFAULTS);
});

test('one that fails at the start switches all off, until it gets other keys', async () => {
  const shortcuts = openShortcuts({ notesShortcut: 'Notes!' });
  const failure = { success: false, shortcutId: 'notesShortcut', accelerator: 'Notes!' };
  expect(shortcuts.registerGlobalShortcuts()).toEqual(failure);
  expect(await shortcuts.listWorking(DEFAULTS)).toEqual([]);
  shortcuts.updateDesktopShortcut('notesShortcut', 'Alt+N');
  expect(await shortcuts.listWorking(DEFAULTS)).toEqual(DEFAULTS);
});
