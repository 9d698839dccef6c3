/*
 * Runs the desktop shortcuts together with the real settings state on a played system, where a
 * test can press keys and refuse some of them. The tests compare three things that have to agree:
 * the answer to a change, the stored preferences and the keys that work. Preferences live in a
 * variable that `openShortcuts` can make impossible to write.
 */
import { expect, test, vi } from 'vitest';
import type { SettingsState } from '../../src/bridge/requests';
import { DEFAULT_DESKTOP_PREFERENCES, type DesktopPreferences } from '../files/desktop-preferences';
import { createPlayedSystem } from '../runtime/chromium/playedSystem';
import type { ShellWindow } from '../runtime/desktopRuntime';
import { createSettingsState } from '../settings/settings-state';
import { DESKTOP_SHORTCUT_DEFAULTS } from './desktop-shortcut-definitions';
import { createDesktopShortcuts } from './desktop-shortcuts';

const DEFAULTS = Object.values(DESKTOP_SHORTCUT_DEFAULTS);
const UNAVAILABLE =
  'This shortcut is unavailable right now. Another app or the system may already be using it.';

/** Each wait is over at once. */
const clock = {
  // The run is queued as a microtask and not called directly, so it still comes after the code
  // that starts the wait. Nothing needs to be stopped.
  after(_milliseconds: number, run: () => void) {
    queueMicrotask(run);
    return () => {};
  },
};

function openShortcuts(stored: object = {}, canWrite = true) {
  const { runtime, hand } = createPlayedSystem({
    displays: [],
    isDark: false,
    keyFile: '',
    onQuit() {},
  });
  let preferences = { ...DEFAULT_DESKTOP_PREFERENCES, ...stored };
  const shell = {
    runtime: {
      ...runtime,
      clock,
      application: { locale: 'en-US', platform: 'darwin' as const },
    },
    readDesktopPreferences: () => preferences,
    writeDesktopPreferences(changed: Partial<DesktopPreferences>) {
      // A refused write leaves the preferences as they were, so reading them again gives the old
      // shortcuts.
      if (canWrite) preferences = { ...preferences, ...changed };
      return canWrite;
    },
    formatShortcutLabel: String,
    runDesktopShortcutAction: vi.fn(async () => true),
    refreshTrayMenu() {},
    async notifySettingsWindow() {},
    createSettingsWindow: vi.fn(),
    listAppShortcuts: async () => [],
    // The settings need the shortcuts, and the shortcuts need the settings. The arrow function
    // looks `settings` up when it is called, which is after both have been created.
    getDesktopSettingsState: (locale?: unknown): SettingsState =>
      settings.getDesktopSettingsState(locale),
  };
  const shortcuts = createDesktopShortcuts(shell);
  const settings = createSettingsState({ ...shell, ...shortcuts });
  // Presses the keys for real and keeps the accelerators that answered, in the order given.
  async function listWorking(accelerators: readonly string[]) {
    const works = await Promise.all(accelerators.map(hand.press));
    return accelerators.filter((_accelerator, index) => works[index]);
  }
  return { ...shortcuts, ...hand, shell, listWorking };
}

// The last column is the accelerator of the board afterwards, null if it is off. The number 7 is
// no text and gives the default, which the board already has, so nothing changes. `constructor` is
// a name that each object inherits and must still count as unknown.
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
  // Both the old and the new keys are pressed, so old keys that stayed registered after a change
  // would show up here.
  expect(await shortcuts.listWorking([...others, 'Alt+V', 'Alt+X'])).toEqual(expected);
});

test('a shortcut that can’t be saved is not registered either', async () => {
  const shortcuts = openShortcuts({}, false);
  // The answer comes in the language that was asked for, though the application runs in `en-US`.
  const answer = shortcuts.updateDesktopShortcut('boardShortcut', 'Alt+X', 'zh-CN');
  expect(answer.message).toBe('这个快捷键当前不可用，可能已经被系统或其他应用占用。');
  // The new keys were registered before the write failed. They have to be released again, and
  // `Alt+V` has to be back.
  expect(await shortcuts.listWorking([...DEFAULTS, 'Alt+X'])).toEqual(DEFAULTS);
});

test('a shortcut that another program has taken is reported once, and all others work', async () => {
  const shortcuts = openShortcuts({ notesShortcut: 'Notes!' });
  shortcuts.refuse('Alt+A');
  const taken = ['mainWindowShortcut', 'notesShortcut'];
  expect(shortcuts.registerGlobalShortcuts()).toEqual({ success: false, taken });
  // The first and the last default are missing: `Alt+A` is refused, and `Alt+N` was replaced by a
  // text that names no keys.
  expect(await shortcuts.listWorking(DEFAULTS)).toEqual(DEFAULTS.slice(1, -1));

  shortcuts.tellTakenShortcuts();
  // The first call has stored both texts as known, so the second stays silent.
  shortcuts.tellTakenShortcuts();
  const named = expect.stringMatching(
    /^Open Main Window \(Alt\+A\), Desktop Notes \(Notes!\) can’t/,
  );
  expect(shortcuts.notifications()).toMatchObject([{ body: named }]);
  const listMarked = () =>
    shortcuts.shell
      .getDesktopSettingsState()
      .shortcuts.flatMap(({ id, problem }) => (problem === UNAVAILABLE ? id : []));
  expect(listMarked()).toEqual(taken);

  // A change registers all shortcuts anew, so the mark of this one goes while the notes keep
  // theirs. That the notes are still taken doesn't make this change fail.
  shortcuts.updateDesktopShortcut('mainWindowShortcut', 'Alt+M');
  expect(listMarked()).toEqual(['notesShortcut']);
  shortcuts.updateDesktopShortcut('notesShortcut', 'Alt+N');
  const working = [...DEFAULTS.slice(1), 'Alt+M'];
  expect(await shortcuts.listWorking(working)).toEqual(working);
});

test('a shortcut does nothing while a page records new keys, even if that page is busy', async () => {
  const { registerGlobalShortcuts, expectRecording, press, shell } = openShortcuts();
  registerGlobalShortcuts();
  // The page never answers, so each press is decided by the wait that runs out and by what
  // `expectRecording` was last told.
  const page = { run: () => new Promise(() => {}), onLeave() {} };
  const window = { page, on() {}, isFocused: () => true } as unknown as ShellWindow;
  expectRecording(window, true);
  await press('Alt+B');
  // The page asks for the settings again.
  expectRecording(window);
  // Calling `expectRecording` without a value has kept the recording on, so these keys are
  // swallowed as well.
  await press('Alt+V');
  expectRecording(window, false);
  await press('Alt+C');
  const opened = () => shell.runDesktopShortcutAction.mock.calls;
  // The action runs without being awaited by the press, hence the polling. Of the three presses,
  // only the one after the recording may appear.
  await expect.poll(opened).toEqual([['calendarShortcut']]);
});
