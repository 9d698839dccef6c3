/*
 * Drives the dock at the edge of the screen with a simulated mouse and keyboard, and compares the
 * bounds of its windows with the state that the shell keeps. openDock brings each test to the same
 * start: main window loaded, dock switched on in the tray, rail collapsed. From there the rail
 * window widens under the pointer or the focus, and a second window, the panel, shows a module.
 * The last test moves the dock to the top and starts the application again on the same folder.
 */
import { expect, test } from 'vitest';
import type { Desktop, DesktopOptions } from '../../app/shell/runtime/startDesktop';
import { playOutside } from '../../dev/playOutside';
import { takeMouse } from '../../dev/screenMouse';
import { NOW } from '../moment';
import { openDesktop } from './openDesktop';

const film = {
  id: 1,
  type: 'text',
  content: 'https://www.youtube.com/watch?v=first_video',
  metadata: { title: 'A film', isFetched: true, lastFetchAttemptAt: NOW.getTime() },
  createdAt: NOW.toISOString(),
};

/** Starts the application with the dock at the right edge, collapsed to its handle. */
async function openDock(options: DesktopOptions = {}) {
  const desktop = await openDesktop(options);
  const main = await desktop.window('index.html');
  // The tray is used only after the main window shows its input field, so that the page has loaded
  // before the dock appears.
  await main.page.locator('[data-board-mention=input]').first().waitFor();
  await desktop.chooseInTray('Sidebar');
  const rail = await desktop.window('surface=rail');
  // Gives the rail time to shrink to its handle. The tests count on a width of 6 at their start.
  await desktop.pass(4000);
  return { desktop, main, rail, mouse: takeMouse(desktop), dock: getDock(desktop) };
}

function getDock({ shell }: Desktop) {
  // The dock exists only after it was chosen in the tray, so openDock calls this last. The error
  // also narrows the type for the callers.
  if (!shell.edgeDock) throw new Error('There is no dock');
  return shell.edgeDock;
}

test('the dock opens a panel for new tasks, and collapses when the pointer leaves', async () => {
  const { desktop, main, rail, mouse } = await openDock();
  // The handle ends at the display's right edge, 1434 + 6 = 1440. Its middle, 383 + 80 = 463, is
  // the rounded middle of a work area from 25 to 900.
  expect(rail.bounds).toEqual({ x: 1434, y: 383, width: 6, height: 160 });
  await mouse.move({ x: 1437, y: 450 });
  await rail.page.getByRole('button', { name: /^Brain Dump/ }).hover();
  const panel = await desktop.window('surface=panel');
  await panel.page.getByRole('textbox').fill('Buy milk');
  await panel.page.keyboard.press('Enter');
  await main.page.getByText('Buy milk').waitFor({ state: 'attached' });

  // Without Enter this stays an unfinished text. With it in the field, the panel must still be
  // open one second after the pointer has left.
  await panel.page.keyboard.type('Eggs');
  await mouse.move({ x: 300, y: 450 });
  await desktop.pass(1000);
  expect(panel.visible).toBe(true);
  await panel.page.keyboard.type(' and tea');
  await expect.poll(() => panel.visible).toBe(false);
  await expect.poll(() => rail.bounds.width).toBe(6);
});

test('a click on an icon lets one write in its module at once', async () => {
  const { desktop, rail, mouse } = await openDock();
  await mouse.move({ x: 1437, y: 450 });
  for (const [name, module] of [
    ['Desktop Notes', 'notes'],
    ['Workspace Board', 'board'],
    ['Desktop Notes', 'notes'],
  ] as const) {
    await rail.page.getByRole('button', { name }).click();
    const { page } = await desktop.window('surface=panel');
    // Waiting for the focus is the point of the test: the keys go to the module without a click in
    // its field.
    await page.locator(`[data-module=${module}] [role=textbox]:focus`).waitFor();
    await page.keyboard.type('Tea');
  }
  // Notes was opened twice, so its first note holds the word twice, while the word typed in
  // between went to the board. An empty object matches any note, so the other six are only
  // counted.
  await expect
    .poll(() => desktop.shell.readRendererJsonStorage('nefo-desktop-notes-v1'))
    .toMatchObject([{ text: 'TeaTea' }, {}, {}, {}, {}, {}, {}]);
});

test('the rail opens when a key moves the focus to it, and stays open until Escape', async () => {
  // The mouse is left alone here, so the focus is all that can hold the rail open.
  const { desktop, rail } = await openDock();
  await rail.page.keyboard.press('Tab');
  await expect.poll(() => rail.bounds.width).toBe(64);
  await rail.page.locator('.edge-grip:focus').waitFor();
  await desktop.pass(1000);
  expect(rail.bounds.width).toBe(64);
  await rail.page.keyboard.press('Escape');
  await expect.poll(() => rail.bounds.width).toBe(6);
});

test('the buttons of the dock control the timer and a video in the main window', async () => {
  const { desktop, main, rail, mouse, dock } = await openDock({
    records: { 'nefo-pasteboard': [film] },
  });
  await playOutside(main.page.context());
  const card = main.page.locator('#board-item-1');
  await card.getByRole('button', { name: 'Play', exact: true }).click();
  const player = card.frameLocator('iframe');
  await player.getByRole('button', { name: 'Pause' }).waitFor();

  await mouse.move({ x: 1437, y: 450 });
  // The button's name tells what a click would do, so "Pause" here means that the dock has noticed
  // the playing video.
  await rail.page.getByRole('button', { name: 'Workspace Board · Pause' }).click();
  await player.getByRole('button', { name: 'Play' }).waitFor();
  await rail.page.getByRole('button', { name: 'Workspace Board · Play' }).click();
  await player.getByRole('button', { name: 'Pause' }).waitFor();

  await rail.page.getByRole('button', { name: /Start Focus$/ }).click();
  await rail.page.getByRole('button', { name: /^Focus Timer .* Pause$/ }).waitFor();
  await main.page.getByRole('button', { name: 'Pause', exact: true }).first().waitFor();
  expect(dock.state()).toMatchObject({
    active: null,
    boardPlaying: true,
    focusControlError: false,
  });
  await desktop.quit();
});

test('the dock can be dragged to the top, and is there again at the next start', async () => {
  const { desktop, rail, mouse, dock } = await openDock();
  await mouse.move({ x: 1437, y: 450 });
  const grip = rail.page.locator('.edge-grip');
  await grip.hover();
  // Read after the hover, because the open rail is 64 wide and not 6. Adding 32 to x then hits its
  // middle.
  const { x, y } = rail.bounds;
  await mouse.move({ x: x + 32, y: y + 33 });
  await mouse.press();
  await mouse.move({ x: 900, y: 300 }, 5);
  // The drag must have begun before the application is activated below, or the check would prove
  // nothing.
  await expect.poll(() => dock.state().dragging).toBe(true);
  // A press on the dock activates the application. That must not open the main window.
  const main = await desktop.window('index.html');
  main.minimize();
  desktop.activate();
  expect(main.visible).toBe(false);
  await mouse.move({ x: 700, y: 10 }, 5);
  await mouse.lift();
  await expect.poll(() => dock.state().side).toBe('top');
  const island = await desktop.window('surface=panel');
  // The island is centred: with a width of 480 on a display of 1440, it starts at (1440 - 480) / 2
  // = 480.
  expect(island.bounds).toMatchObject({ x: 480, y: 0 });
  await desktop.quit();

  // The same folder carries the dock's side over to this start. The first application has to quit
  // before, as two cannot share a folder.
  const tomorrow = await openDesktop({ folder: desktop.folder });
  const again = await tomorrow.window('surface=panel');
  expect(again.bounds).toMatchObject({ x: 480, y: 0 });
  expect(getDock(tomorrow).state()).toMatchObject({ side: 'top', railMode: 'collapsed' });
});
