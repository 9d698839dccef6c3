/*
 * Runs the preferences against a real file in a temporary folder, with mocks for the login item
 * and for the views that show preferences. Since the code keeps no copy in memory, each read shows
 * what the file really holds, which lets the tests tell a saved change from one that was merely
 * returned.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import {
  createDesktopPreferences,
  DEFAULT_DESKTOP_PREFERENCES,
  setShortcutPreference,
} from './desktop-preferences';

function openPreferences(stored?: string) {
  const folder = mkdtempSync(join(tmpdir(), 'tavrin-preferences-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = join(folder, 'desktop-preferences.json');
  if (stored !== undefined) writeFileSync(file, stored);
  const setLoginItem = vi.fn();
  const views = {
    refreshTrayMenu: vi.fn(),
    setApplicationMenu: vi.fn(),
    syncWidgetLanguage: vi.fn(),
    notifySettingsWindow: vi.fn(),
  };
  const preferences = createDesktopPreferences({ file, setLoginItem, views });
  return {
    ...preferences,
    file,
    folder,
    setLoginItem,
    views,
    read: () => readFileSync(file, 'utf8'),
  };
}

// Each row gives the stored text and the fields that should differ from the defaults. A stored
// null survives, because it overrides the default when the two objects are merged.
test.each([
  ['no file', undefined, {}],
  ['half a file', '{"launchAtLogin": fal', {}],
  ['a list', '[]', {}],
  ['one choice', '{"restoreWidgets":true}', { restoreWidgets: true }],
  ['a shortcut that is off', '{"notesShortcut":null}', { notesShortcut: null }],
  [
    'other letters than the earlier default',
    '{"boardShortcut":"alt+v"}',
    { boardShortcut: 'alt+v' },
  ],
])('%s reads with the defaults, and stays as it is', (_what, stored, choices) => {
  const { readDesktopPreferences, read } = openPreferences(stored);
  expect(readDesktopPreferences()).toEqual({ ...DEFAULT_DESKTOP_PREFERENCES, ...choices });
  // Reading writes the file only when a shortcut was migrated, so even damaged text stays
  // untouched.
  if (stored !== undefined) expect(read()).toBe(stored);
});

test('an earlier default gives way to the new one, but not once the user has chosen it', () => {
  // The unknown field checks that the migration, which rewrites the file, carries along what it
  // doesn't know.
  const stored = '{"quickAddShortcut":"CommandOrControl+P","later":{"a":1}}';
  const { readDesktopPreferences, writeDesktopPreferences, read } = openPreferences(stored);
  const migrated = readDesktopPreferences();
  expect(migrated).toMatchObject({ quickAddShortcut: 'Alt+J', later: { a: 1 } });
  expect(JSON.parse(read())).toEqual(migrated);

  // The chosen key equals an earlier default, so quickAddShortcutIsChosen is set along with it.
  // Without that mark, the read below would turn the key into Alt+J again.
  const chosen = setShortcutPreference(migrated, 'quickAddShortcut', 'CommandOrControl+P');
  writeDesktopPreferences(setShortcutPreference(chosen, 'mainWindowShortcut', null));
  expect(readDesktopPreferences()).toMatchObject({
    quickAddShortcut: 'CommandOrControl+P',
    mainWindowShortcut: null,
  });
});

test('an update is saved, applied and shown', () => {
  const { updateDesktopPreferences, readDesktopPreferences, setLoginItem, views } =
    openPreferences();
  updateDesktopPreferences({ launchAtLogin: false });
  // Hidden start was on by default, but it is switched off together with the start at login.
  expect(setLoginItem).toHaveBeenLastCalledWith({ openAtLogin: false, openAsHidden: false });
  expect(views.refreshTrayMenu).toHaveBeenCalledOnce();
  expect(views.notifySettingsWindow).toHaveBeenCalledOnce();
  expect(views.setApplicationMenu).not.toHaveBeenCalled();

  const updated = updateDesktopPreferences({ launchAtLogin: true, language: 'en' });
  // Switching the start at login on again doesn't bring hidden start back, since false was saved
  // in the previous update.
  expect(updated).toMatchObject({ openAsHiddenOnLogin: false, language: 'en' });
  expect(readDesktopPreferences()).toEqual(updated);
  expect(views.setApplicationMenu).toHaveBeenCalledOnce();
  expect(views.syncWidgetLanguage).toHaveBeenCalledWith('en');
});

test('what could not be saved is not applied', () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const { updateDesktopPreferences, setLoginItem, views, folder } = openPreferences();
  // With a plain file in place of the folder, both reading and writing fail.
  rmSync(folder, { recursive: true });
  writeFileSync(folder, 'A file where the folder should be');
  expect(updateDesktopPreferences({ launchAtLogin: false, language: 'en' })).toBeNull();
  // The login item is set from a fresh read and not from the requested change. That read fails
  // here and falls back to the defaults, so both values are true.
  expect(setLoginItem).toHaveBeenLastCalledWith({ openAtLogin: true, openAsHidden: true });
  // The tray menu is refreshed even after a failed write, whereas the language is passed on only
  // after a successful one.
  expect(views.refreshTrayMenu).toHaveBeenCalledOnce();
  expect(views.syncWidgetLanguage).not.toHaveBeenCalled();
});
