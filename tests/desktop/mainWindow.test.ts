/*
 * Follows the main window through closing, minimizing, crashing and restarting, and checks that
 * its place and the user's entries survive. The state lives in a folder: createFolder prepares
 * one, if needed with files from an earlier run, and openDesktop starts on it. Starting again on
 * the same folder stands for the next day, and works only after the first application has ended.
 * The other tests cover damaged files, a start at login and links that lead out of the page.
 */
import { mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { openDesktop } from './openDesktop';

const createFolder = (files: Record<string, string> = {}) => {
  // Every call makes a new folder, so tests cannot see each other's files. The files are written
  // before the application starts and reads them.
  const folder = mkdtempSync(join(tmpdir(), 'tavrin-'));
  for (const [name, text] of Object.entries(files)) writeFileSync(join(folder, name), text);
  return folder;
};

test('the main window can be hidden and shown, and keeps its place for the next start', async () => {
  const folder = createFolder();
  const today = await openDesktop({ folder });
  const window = await today.window('index.html');
  const composer = window.page.locator('[data-board-mention=input]');
  await composer.fill('Buy milk');
  await composer.press('Enter');

  // By default, closing only hides the window: it stays in the list, and its page goes on living.
  await window.close();
  expect(today.windows()).toMatchObject([{ visible: false }]);
  today.activate();
  expect(today.windows()).toMatchObject([{ visible: true, focused: true }]);

  window.minimize();
  expect(today.windows()).toMatchObject([{ visible: false }]);
  // A second start on the same folder fails, but it also brings the first application's minimized
  // window to the front, which the next line waits for.
  await expect(openDesktop({ folder })).rejects.toThrow('runs already');
  await expect.poll(today.windows).toMatchObject([{ visible: true, focused: true }]);

  const place = { x: 200, y: 60, width: 1000, height: 700 };
  window.setBounds(place);
  await today.quit();

  const tomorrow = await openDesktop({ folder });
  const again = await tomorrow.window('index.html');
  expect(again.bounds).toEqual(place);
  await again.page.getByText('Buy milk').waitFor();
});

test('without hiding to the tray, closing the window keeps macOS running and quits on Windows', async () => {
  const folder = createFolder({ 'desktop-preferences.json': '{"minimizeToTray":false}' });
  const mac = await openDesktop({ folder });
  await (await mac.window('index.html')).close();
  expect(mac.windows()).toEqual([]);
  mac.activate();
  await mac.window('index.html');
  // This one has to end before the next start, which uses the same folder.
  await mac.quit();

  const windows = await openDesktop({ folder, platform: 'win32' });
  const window = await windows.window('index.html');
  await window.page.locator('[data-board-mention=input]').fill('Buy milk');
  await window.page.keyboard.press('Enter');
  // The window closes right after Enter, with no wait for the entry to show. The start below
  // checks that it was saved all the same.
  await window.close();
  await windows.ended;

  const { page } = await (await openDesktop({ folder })).window('index.html');
  await page.getByText('Buy milk').waitFor();
});

test('the main window loads again after a crash, also after a second one', async () => {
  const desktop = await openDesktop();
  const { page } = await desktop.window('index.html');
  await page.locator('[data-board-mention=input]').fill('Buy milk');
  await page.keyboard.press('Enter');
  await page.getByText('Buy milk').waitFor();

  for (let time = 1; time <= 2; time++) {
    // The page is fetched anew in each round, because the second crash has to hit the page that
    // was loaded after the first.
    const { page } = await desktop.window('index.html');
    // The wait is set up before the crash, or the event could pass unnoticed. The navigation
    // itself never finishes, so its error is dropped.
    const crash = page.waitForEvent('crash');
    page.goto('chrome://crash').catch(() => {});
    await crash;
    const again = await desktop.window('index.html');
    await again.page.getByText('Buy milk').waitFor();
  }
});

test('at login, the application starts hidden until the user opens it', async () => {
  const state = { x: 10, y: 40, width: 1000, height: 700, isMaximized: true };
  const folder = createFolder({ 'main-window-state.json': JSON.stringify(state) });
  const desktop = await openDesktop({ folder, openedAtLogin: true });
  // The title shows that the page has loaded. Only then does a window that is still hidden after
  // another second mean something.
  await expect.poll(desktop.windows).toMatchObject([{ title: expect.stringContaining('Tavrin') }]);
  await desktop.pass(1000);
  expect(desktop.windows()).toMatchObject([{ visible: false }]);

  desktop.activate();
  // The saved state was maximized, so the window fills the work area, 25 + 875 = 900, and not its
  // saved place at 10, 40.
  const workArea = { x: 0, y: 25, width: 1440, height: 875 };
  expect(desktop.windows()).toMatchObject([{ visible: true, bounds: workArea }]);
});

test('the application starts with damaged preferences and window state', async () => {
  // One file is broken JSON, the other is valid JSON of the wrong shape. Both must lead to the
  // defaults: 1200 by 800, centred at (1440 - 1200) / 2 = 120.
  const folder = createFolder({
    'desktop-preferences.json': '{"minimizeToTray": fal',
    'main-window-state.json': '[null]',
  });
  const desktop = await openDesktop({ folder });
  const window = await desktop.window('index.html');
  expect(window.bounds).toEqual({ x: 120, y: 63, width: 1200, height: 800 });
  await window.page.locator('[data-board-mention=input]').fill('Buy milk');
});

test('web links open in the user’s browser, file links do not open, and the page stays', async () => {
  const desktop = await openDesktop();
  const { page, address } = await desktop.window('index.html');
  await page.locator('[data-board-mention=input]').waitFor();

  // A quote within an entry ends the href and adds a target, so both kinds of address are tried in
  // the same window and in a new one. The file links come first: had they opened, they would stand
  // first in the list below.
  const links = [
    'file:///etc/hostname',
    'file:///etc/hosts" target="_blank',
    'https://example.org/new" target="_blank',
    'https://example.org/here',
  ];
  for (const link of links) {
    await page.evaluate((link) => {
      document.body.insertAdjacentHTML('beforeend', `<a href="${link}">link</a>`);
      (document.body.lastElementChild as HTMLElement).click();
    }, link);
  }
  await expect
    .poll(desktop.openedAddresses)
    .toEqual(['https://example.org/new', 'https://example.org/here']);
  expect(desktop.windows()).toMatchObject([{ address }]);
});
