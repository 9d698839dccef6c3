/*
 * Follows widgets through their life: opened by a shortcut or by a page, used, moved, hidden,
 * closed and restored at the next start. Most checks happen with the main window closed, as its
 * page lives on and still receives tasks and sends requests. Two displays of known size make
 * positions predictable when one of them is taken away. Time is passed on by hand wherever a press
 * or an animation depends on it.
 */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import type { DesktopOptions } from '../../app/shell/runtime/startDesktop';
import type { DesktopBridge } from '../../app/src/bridge/desktopBridge';
import { openDesktop } from './openDesktop';

/**
 * The work area leaves out the top 25 rows: 25 + 875 = 900.
 */
const LAPTOP = {
  id: 1,
  bounds: { x: 0, y: 0, width: 1440, height: 900 },
  workArea: { x: 0, y: 25, width: 1440, height: 875 },
};
/**
 * Begins at x 1440, exactly where the laptop's screen ends.
 */
const SCREEN = {
  id: 2,
  bounds: { x: 1440, y: 0, width: 1920, height: 1080 },
  workArea: { x: 1440, y: 25, width: 1920, height: 1055 },
};
/**
 * Lies wholly on the second screen, from x 2000 to 2400. When that is gone, a widget has to move
 * to x 1040, because 1040 + 400 = 1440 is the laptop's right edge. Its y stays 100, as 100 + 500
 * fits into the height.
 */
const PLACE = { x: 2000, y: 100, width: 400, height: 500 };

/** Starts the application and closes the main window, as if the user worked in another program. */
async function openAside(options: DesktopOptions) {
  const desktop = await openDesktop(options);
  const main = await desktop.window('index.html');
  await main.page.locator('[data-board-mention=input]').waitFor();
  await desktop.pass(1000);
  // Hides the window but keeps its page, which the tests go on using through main.page.
  await main.close();
  return { desktop, main, shell: desktop.shell };
}

test('a shortcut opens a widget that is ready for a new task, and hides it again', async () => {
  const { desktop, main } = await openAside({ displays: [LAPTOP, SCREEN] });
  await desktop.press('Alt+B');
  const widget = await desktop.window('type=brainDump');
  const composer = widget.page.getByRole('textbox');
  // Typed keys go to the focused element, so the field must have the focus without a click before
  // the test types.
  await expect
    .poll(() => composer.evaluate((field) => field === document.activeElement))
    .toBe(true);
  await widget.page.keyboard.type('Buy milk');
  await widget.page.keyboard.press('Enter');
  // The task needs to reach the main page, not to be visible there.
  await main.page.getByText('Buy milk').waitFor({ state: 'attached' });

  // A foreign address must open outside the application. The widget keeps its own page, so it
  // still shows the task after a reload.
  await widget.page.evaluate(() => {
    location.href = 'https://example.org/';
  });
  await expect.poll(desktop.openedAddresses).toEqual(['https://example.org/']);
  await widget.page.evaluate(() => location.reload());
  await widget.page.getByText('Buy milk').waitFor();

  widget.setBounds(PLACE);
  await desktop.press('Alt+B');
  // Gives the widget time to hide, and keeps the next press from counting as a repeat.
  await desktop.pass(1000);
  expect(widget.visible).toBe(false);
  desktop.setDisplays([LAPTOP]);
  await desktop.press('Alt+B');
  expect(widget).toMatchObject({ visible: true, bounds: { ...PLACE, x: 1040 } });
});

test('words that are typed while a widget still loads come behind those that it kept', async () => {
  const { desktop, main } = await openAside({
    records: { 'nefo-desktop-notes-v1': [{ text: 'Buy' }] },
  });
  // Does nothing until the promise below puts its own resolve here, which happens at once, before
  // the route can use it.
  let load = () => {};
  const loaded = new Promise<void>((resolve) => {
    load = resolve;
  });
  // Set on the whole context and before the shortcut, so that it also holds back the script of a
  // window that does not exist yet.
  await main.page.context().route('**/DesktopNotes-*.js', async (route) => {
    await loaded;
    await route.continue();
  });
  await desktop.press('Alt+N');
  const { page } = await desktop.window('type=notes');
  // Waits for the document alone, as the held script may delay the load event.
  await page.waitForURL(/type=notes/, { waitUntil: 'domcontentloaded' });
  // No editor exists yet to take these keys. They must be kept and added after the stored "Buy",
  // not before it or in its place.
  await page.keyboard.type(' milk');
  load();
  await page.getByRole('textbox').getByText('Buy milk').waitFor();
});

test('pages control their widgets, and widgets open at the next start as they were left', async () => {
  const today = await openAside({ displays: [LAPTOP, SCREEN], locale: 'zh-CN' });
  const { desktop, main, shell } = today;
  // A page function takes a single argument, so the member and its payload travel as a pair.
  const ask = (page: Page, member: keyof DesktopBridge, payload?: object) =>
    page.evaluate(([member, payload]) => window.desktopBridge?.[member]?.(payload as never), [
      member,
      payload,
    ] as const);

  const open = async (type: string) => {
    expect(await ask(main.page, 'widgetCreate', { type })).toMatchObject({ success: true });
    const widget = await desktop.window(`type=${type}`);
    await widget.page.getByRole('button').first().waitFor();
    return widget;
  };
  const board = await open('board');
  const focus = await open('focus');
  const calendar = await open('calendar');
  expect(focus).toMatchObject({ title: 'Tavrin · 专注时钟', alwaysOnTop: true });
  expect(await ask(main.page, 'widgetCreate', { type: 'board' })).toMatchObject({ existing: true });
  expect(await ask(main.page, 'widgetCreate', { type: 'clock' })).toMatchObject({ success: false });
  // The main window is no widget, so without an id there is nothing to close.
  expect(await ask(main.page, 'widgetClose')).toMatchObject({ error: 'invalid_widget_id' });

  board.setBounds(PLACE);
  await ask(board.page, 'widgetTogglePin', { pinned: false });
  await ask(focus.page, 'widgetToggleFullscreen');
  // Full screen covers the whole display, including the 25 rows outside the work area.
  expect(focus).toMatchObject({ fullScreen: true, bounds: LAPTOP.bounds });
  // The id belongs to no widget, yet the calendar closes, since its own page asked. Of four
  // windows, three remain.
  await ask(calendar.page, 'widgetClose', { id: 'gone' });
  await expect.poll(() => desktop.windows()).toHaveLength(3);

  // Not awaited yet, because time has to move on while the widget is being minimized.
  const gone = ask(board.page, 'widgetMinimize');
  await desktop.pass(100);
  expect([await gone, board.visible]).toEqual([{ success: true }, false]);
  const composer = board.page.getByRole('textbox').first();
  const getOpacity = () =>
    composer.evaluate(
      (field) => getComputedStyle(field.closest('.widget-stage') as Element).opacity,
    );
  // The widget has faded out, and restoring it must bring back its full opacity, or it would
  // return unseen.
  expect(await getOpacity()).not.toBe('1');
  board.restore();
  await expect.poll(getOpacity).toBe('1');

  // Has to be set before the quit, as the next start depends on it. The new language reaches the
  // open widgets without a reload.
  shell.updateDesktopPreferences({ language: 'en', restoreWidgets: true });
  expect(focus.title).toBe('Tavrin · Focus Timer');
  await focus.page.getByRole('button', { name: 'Start Focus' }).waitFor();
  await desktop.quit();

  const tomorrow = await openDesktop({ folder: desktop.folder, displays: [LAPTOP] });
  expect(await tomorrow.window('type=board')).toMatchObject({
    alwaysOnTop: false,
    bounds: { ...PLACE, x: 1040 },
  });
  const timer = await tomorrow.window('type=focus');
  await expect.poll(() => timer).toMatchObject({ fullScreen: true, alwaysOnTop: true });
  expect(await tomorrow.window('index.html')).toMatchObject({ focused: true });
  // The main window, the board and the focus timer; the closed calendar does not come back.
  expect(tomorrow.windows()).toHaveLength(3);
});
