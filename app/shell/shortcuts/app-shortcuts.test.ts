import { isDeepStrictEqual } from 'node:util';
import { expect, test } from 'vitest';
import type { SettingsState } from '../../src/bridge/requests';
import { DEFAULT_SHORTCUTS } from '../../src/records/appShortcuts';
import { DEFAULT_DESKTOP_PREFERENCES } from '../files/desktop-preferences';
import { createAppShortcuts, normalizeAppShortcutShape } from './app-shortcuts';

const KEY = 'nefo-shortcuts-v4';
const UPDATED = 'Shortcut updated and applied immediately.';
const B = { ...DEFAULT_SHORTCUTS.focusBrainDump, metaKey: true, label: 'Cmd + B' };
const OFF = { ...DEFAULT_SHORTCUTS.toggleSoloMode, code: null, label: 'None' };

/** `stored` is undefined if the page doesn't answer. */
function openShortcuts(stored: unknown) {
  const shell = {
    runtime: { application: { locale: 'en-US' } },
    readDesktopPreferences: () => DEFAULT_DESKTOP_PREFERENCES,
    getCompleteSettingsState: async (): Promise<SettingsState> => ({
      language: 'en',
      shortcuts: [],
    }),
    async readRendererStorageItems(
      _keys: unknown,
      { strict = false } = {},
    ): Promise<Record<string, unknown>> {
      // Only a strict read fails for a silent page. Any other read gets no item, which looks the
      // same as nothing stored.
      if (stored === undefined && strict) throw new Error('app_not_ready');
      return stored === undefined ? {} : { [KEY]: stored };
    },
    // Without an expected value, the default is what is stored right now, so the comparison
    // passes. The damaged text takes this way, because it can't be read as a record.
    async writeRendererStorageItem(_key: string, value: unknown, { expectedValue = stored } = {}) {
      // Null and an empty record count as equal, since the code under test reads a stored null as
      // `{}` and expects that.
      const isExpected = isDeepStrictEqual(expectedValue ?? {}, stored ?? {});
      if (!isExpected) throw new Error('storage_conflict');
      stored = value;
      return true;
    },
  };
  return { ...createAppShortcuts(shell), getStored: () => stored };
}

// The last column lists only what differs from the defaults, because a change writes the full set.
// In the damaged case, 7 is no shortcut and becomes the default again, while the unknown entry
// `more` stays.
test.each<[string, unknown, string, unknown, object]>([
  ['the first change', null, 'nextBoardTab', B, { nextBoardTab: B }],
  [
    'one beside others',
    { toggleSoloMode: { code: null, label: 'None' } },
    'nextBoardTab',
    B,
    {
      toggleSoloMode: OFF,
      nextBoardTab: B,
    },
  ],
  [
    'one beside damaged ones',
    { toggleSoloMode: 7, more: 1 },
    'nextBoardTab',
    B,
    {
      nextBoardTab: B,
      more: 1,
    },
  ],
  ['one in a damaged text', '{"toggle', 'nextBoardTab', B, { nextBoardTab: B }],
  [
    'switching off',
    { nextBoardTab: B },
    'toggleSoloMode',
    { code: null, label: 'None' },
    {
      toggleSoloMode: OFF,
      nextBoardTab: B,
    },
  ],
  ['what the first one was', { nextBoardTab: B }, 'nextBoardTab', null, {}],
  ['one without a key', { nextBoardTab: B }, 'nextBoardTab', { ...B, code: '' }, {}],
])('%s leaves the other shortcuts as they are', async (_case, stored, id, shortcut, changes) => {
  const { updateAppShortcut, getStored } = openShortcuts(stored);
  expect(await updateAppShortcut(id, shortcut)).toMatchObject({ success: true, message: UPDATED });
  expect(getStored()).toEqual({ ...DEFAULT_SHORTCUTS, ...changes });
});

// The first shortcut differs from the one of the focus timer in its label alone, which doesn't
// make its keys free.
test.each([
  ['keys of another one', {}, { ...DEFAULT_SHORTCUTS.toggleFocusTimer, label: 'Mine' }, 'Timer'],
  ['a page that does not answer', undefined, B, 'unavailable'],
])('%s changes nothing', async (_case, stored, shortcut, message) => {
  const { updateAppShortcut, getStored } = openShortcuts(stored);
  const answer = await updateAppShortcut('focusBrainDump', shortcut);
  expect(answer).toMatchObject({ success: false, message: expect.stringContaining(message) });
  // `toBe` asks for the very same object, so even writing an equal copy would fail.
  expect(getStored()).toBe(stored);
});

test.each([null, { nextBoardTab: B }])(
  'of two changes at once to %j, none undoes the other',
  async (stored) => {
    const { updateAppShortcut, getStored } = openShortcuts(stored);
    const answers = await Promise.all([
      updateAppShortcut('focusBrainDump', { ...B, altKey: true }),
      updateAppShortcut('toggleSoloMode', OFF),
    ]);
    // Both calls read the same old value before either of them writes. The first write replaces
    // it, so the second one no longer finds what it expects and is refused.
    expect(answers).toMatchObject([{ success: true }, { success: false }]);
    const { toggleSoloMode } = DEFAULT_SHORTCUTS;
    expect(getStored()).toMatchObject({ focusBrainDump: { altKey: true }, toggleSoloMode });
  },
);

// A record without a code is no shortcut here, as there is no default to lend it one. Modifiers
// become booleans, so `metaKey: 1` reads as true, and a missing label becomes the code.
test.each([
  [null, null],
  [7, null],
  [{ code: '' }, null],
  [{ shiftKey: true }, null],
  [
    { code: 'KeyB', metaKey: 1 },
    { ...B, label: 'KeyB' },
  ],
])('%j without a fallback is the shortcut %j', (value, shortcut) => {
  expect(normalizeAppShortcutShape(value)).toEqual(shortcut);
});
