/*
 * Drives the settings window from the outside: through the tray, its own controls and the bridge
 * that other pages call. Changes made there are read back from the login item, from real key
 * presses and from the storage that the main window sees, and once more after a quit and a new
 * start on the same folder. The later tests cover reopening the window at a tab, following
 * preferences that another window changes, and working beside a main window that has lost its
 * page. Each test starts a desktop of its own.
 */
import { expect, test } from 'vitest';
import { openDesktop } from './openDesktop';
import { findShortcutRows } from './shortcutRows';

test('the settings change the start at login and the shortcuts, also for the next start', async () => {
  const desktop = await openDesktop({ platform: 'win32' });
  const main = await desktop.window('index.html');
  await desktop.chooseInTray('Settings…');
  const settings = await desktop.window('settings.html');
  const { page } = settings;
  expect(settings).toMatchObject({ title: 'Tavrin 设置', bounds: { width: 980, height: 720 } });

  // Finds the switch only while it is checked, so the click also proves that launch at login was
  // on before it.
  await page.getByRole('switch', { name: /^Launch at Login/, checked: true }).click();
  await page.getByText('Turn on “Launch at Login”').waitFor();
  await expect.poll(desktop.loginItem).toEqual({ openAtLogin: false, openAsHidden: false });

  await page.getByRole('tab', { name: 'Shortcuts' }).click();
  const { row, record } = findShortcutRows(page);
  // Comes before the recording, as the refusal has to be in place when the row tries the keys.
  desktop.refuse('Alt+K');
  await record('Calendar', 'Alt+K');
  await row('Calendar').getByText('unavailable right now').waitFor();
  // The system gives these keys only to the desktop application, not to the page.
  await record('Calendar', 'Alt+V', desktop.press);
  await row('Calendar').getByText('already assigned to "Board"').waitFor();
  // Alt+C is what the calendar already has, so it counts as unchanged and not as a conflict with
  // itself.
  await record('Calendar', 'Alt+C', desktop.press);
  await row('Calendar').getByText('Shortcut unchanged.').waitFor();
  await record('Toggle Solo Mode', 'Alt+V', desktop.press);
  await row('Toggle Solo Mode').getByText('already assigned to "Board"').waitFor();
  // Still the main window and the settings: Alt+V and Alt+C, pressed while a row was recording,
  // have opened neither the board nor the calendar.
  expect(desktop.windows()).toHaveLength(2);
  // The failed attempts have left Alt+C with the calendar. Once Control+Shift+K replaces it, the
  // same press must find no taker and give false.
  expect(await desktop.press('Alt+C')).toBe(true);
  await record('Calendar', 'Control+Shift+K');
  await row('Calendar').getByRole('button', { name: 'Ctrl+Shift+K' }).waitFor();
  expect(await desktop.press('Alt+C')).toBe(false);
  await record('Desktop Notes', 'Alt+O');
  await row('Desktop Notes').getByRole('button', { name: 'Alt+O' }).waitFor();

  await record('Toggle Solo Mode', 'F');
  await row('Toggle Solo Mode').getByText('already assigned to "Focus Timer"').waitFor();
  await record('Toggle Solo Mode', 'Shift+S');
  await row('Toggle Solo Mode').getByRole('button', { name: 'Shift + S' }).waitFor();
  // Read from the main window although the settings window recorded the keys: both pages share one
  // storage. The Focus Timer must still hold F after the refused attempt to take it.
  const stored = await main.page.evaluate(() => localStorage.getItem('nefo-shortcuts-v4'));
  expect(JSON.parse(stored ?? '')).toMatchObject({
    toggleSoloMode: { code: 'KeyS', shiftKey: true, label: 'Shift + S' },
    toggleFocusTimer: { code: 'KeyF', label: 'F' },
  });
  await desktop.quit();

  // The same folder makes this the next start of the same application, so the first one has to
  // quit before.
  const tomorrow = await openDesktop({ folder: desktop.folder, platform: 'win32' });
  expect(tomorrow.loginItem().openAtLogin).toBe(false);
  // On Windows, CommandOrControl means Control, so these are the keys that were recorded as
  // Control+Shift+K.
  expect(await tomorrow.press('CommandOrControl+Shift+K')).toBe(true);
});

test('the settings open only once, at the requested tab, and follow changes in other windows', async () => {
  const desktop = await openDesktop({ locale: 'zh-CN' });
  const main = await desktop.window('index.html');
  const open = (tab?: 'mcp') =>
    main.page.evaluate((tab) => window.desktopBridge?.settingsOpen?.({ tab }), tab);
  await open('mcp');
  const settings = await desktop.window('settings.html');
  const isChosen = (name: string) =>
    settings.page.getByRole('tab', { name, selected: true }).waitFor();
  await isChosen('MCP / API');
  await settings.page.getByRole('tab', { name: '通用' }).click();
  await isChosen('通用');
  // Without a tab, the window returns to the one last asked for, mcp, and not to the one that the
  // user has clicked since.
  await open();
  await isChosen('MCP / API');
  expect(desktop.windows().filter(({ address }) => address.includes('settings'))).toHaveLength(1);

  await main.page.evaluate(() =>
    window.desktopBridge?.settingsUpdatePreferences?.({ language: 'en', mcpAllowWrite: false }),
  );
  // The name has to match exactly. Otherwise "MCP" would also match as a part of "MCP / API", and
  // the click would not prove that the language has changed.
  await settings.page.getByRole('tab', { name: 'MCP', exact: true }).click();
  await settings.page.getByText('Local mode · Offline access').click();
  const allowWrites = settings.page.getByRole('switch', { name: 'Allow Writes', checked: false });
  await allowWrites.waitFor();
  // Discards the result, so that the test does not wait for an answer from a page that is closing.
  await settings.page.evaluate(() => void window.desktopBridge?.settingsClose?.());
  await expect.poll(desktop.windows).toHaveLength(1);
});

test('the settings work while the main window does not answer', async () => {
  const desktop = await openDesktop();
  const main = await desktop.window('index.html');
  // A blank page runs none of the application's code, so nothing in this window can answer the
  // settings.
  await main.page.goto('about:blank');
  await desktop.chooseInTray('Settings…');
  const { page } = await desktop.window('settings.html');
  await page.getByRole('switch', { name: /^Launch at Login/ }).click({ timeout: 8000 });
  await expect.poll(desktop.loginItem).toMatchObject({ openAtLogin: false });
});
