/*
 * Drives the rail in a browser by pointer and keyboard, and compares the actions it sends with
 * exact, ordered lists. `openRail` waits for the buttons and forgets what was sent until then, so
 * that each test starts from an empty list. `show` then changes the dock's state, as the rail does
 * not open or close by itself, and `forgetActions` divides a test into steps.
 */
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { mouse } from '../../../tests/page/mouse';
import type { EdgeDockState } from '../bridge/edgeDock';
import { openSurface } from './testSurface';

const OPEN: Partial<EdgeDockState> = { railMode: 'expanded', railProgress: 1 };

const button = (name: string | RegExp) => page.getByRole('button', { name });
const grip = button(/^Click to open the main window/);

async function openRail(start: Partial<EdgeDockState> = {}) {
  // At this size the rail is not scaled, so that a pixel of the page is one of the screen.
  await page.viewport(64, 437);
  const rail = await openSurface('rail', { ...OPEN, ...start });
  await expect.element(button('Calendar')).toBeVisible();
  rail.forgetActions();
  return rail;
}

function findCentre(target: ReturnType<typeof button>) {
  const { x, y, width, height } = target.element().getBoundingClientRect();
  return [x + width / 2, y + height / 2] as const;
}

/**
 * Moves once between press and lift, which is why the expected lists hold a single `drag-move`.
 * With 0 and 0 it is a plain press.
 */
async function drag(target: ReturnType<typeof button>, byX: number, byY: number) {
  const [x, y] = findCentre(target);
  await mouse.press(x, y);
  await mouse.move(x + byX, y + byY);
  await mouse.lift(x + byX, y + byY);
}

test('a press on the logo opens the main window, unless it drags the dock', async () => {
  const { getActions, forgetActions } = await openRail();
  // The two moves lie on either side of the limit. Going 4 pixels straight down still counts as a
  // press, while 3 across and 4 down make 5 pixels (9 + 16 = 25) and start a drag. Both go equally
  // far down, so this also shows that the sideways part counts.
  await drag(grip, 0, 4);
  await expect.poll(getActions).toEqual(['widget:open-main']);
  forgetActions();

  await drag(grip, -3, 4);
  await expect
    .poll(getActions)
    .toEqual([
      { action: 'drag-start', allowDetach: true },
      { action: 'drag-move' },
      { action: 'drag-end' },
    ]);

  // A drag makes the next click of the pointer count as its end, but not one by keyboard.
  (grip.element() as HTMLElement).focus();
  // Comes after the focus, since focus entering the rail can send a `keyboard` action that does
  // not belong to this step.
  forgetActions();
  await userEvent.keyboard('{Enter}{ArrowUp}');
  await expect.poll(getActions).toEqual(['widget:open-main', { action: 'placement', side: 'top' }]);
});

test('Escape cancels a drag, and without a drag it closes the panel', async () => {
  const { getActions } = await openRail();
  const [x, y] = findCentre(grip);
  await mouse.press(x, y);
  await mouse.move(x - 40, y);
  await userEvent.keyboard('{Escape}');
  // The lift after Escape sends nothing: the list has `drag-cancel` but no `drag-end`. The second
  // Escape therefore finds no drag and sends `collapse`.
  await mouse.lift(x - 40, y);
  await userEvent.keyboard('{Escape}');
  await expect
    .poll(getActions)
    .toEqual([
      { action: 'drag-start', allowDetach: true },
      { action: 'drag-move' },
      { action: 'drag-cancel' },
      { action: 'collapse' },
    ]);
});

test('dragging a button slides the rail along its edge, without opening a module', async () => {
  const { getActions, forgetActions } = await openRail();
  const notes = button('Desktop Notes');
  // The start reports the distance already covered since the press, here 6 pixels upwards as
  // `offsetY: -6`.
  await drag(notes, 0, -6);
  const slide = [
    { action: 'edge-slide-start', offsetY: -6 },
    { action: 'drag-move' },
    { action: 'drag-end' },
  ];
  // A focused button also shows its module, by the action `peek`.
  const skipPeeks = () => getActions().filter((call) => !Object.values(call).includes('peek'));
  await expect.poll(skipPeeks).toEqual(slide);
  forgetActions();
  // The slide must hold back only its own click, so this later one has to open the module.
  await notes.click();
  await expect.poll(skipPeeks).toEqual([{ action: 'select', module: 'notes' }]);
});

test('a press shows a single task, starts the timer or plays media, and the arrow key opens the module', async () => {
  const { getActions, forgetActions, show } = await openRail({ boardMediaAvailable: true });
  await button('Brain Dump · Focus on the current task only').click();
  await expect.element(button('Brain Dump · Exit Solo Focus')).toBeVisible();
  expect(localStorage.getItem('nefo-brain-solo-mode')).toBe('true');

  forgetActions();
  const focus = button('Focus Timer · Focus · Not started · Start Focus');
  await focus.click();
  await button('Workspace Board · Play').click();
  // The click before left the focus on the board's button, so the arrow key goes to that one.
  await userEvent.keyboard('{ArrowDown}');
  const { y } = page.getByRole('navigation').element().getBoundingClientRect();
  // The anchor is counted from the top of the rail, not of the page. With the button's centre at
  // 150 and the rail starting at 20, it would be 130.
  const anchorY = findCentre(button(/^Workspace Board/))[1] - y;
  await expect
    .poll(getActions)
    .toEqual([
      { action: 'focus-toggle' },
      { action: 'board-media-toggle' },
      { action: 'peek', module: 'board', anchorY },
    ]);

  forgetActions();
  // A request is not repeated while it is still being carried out.
  show({ focusCommandPending: true, boardMediaBusy: true, boardPlaying: true });
  await expect.element(button('Workspace Board · Pause')).toHaveAttribute('aria-busy', 'true');
  // Clicks made by script move neither the pointer nor the focus, so no `peek` gets into the list
  // that must stay empty.
  (focus.element() as HTMLElement).click();
  (button('Workspace Board · Pause').element() as HTMLElement).click();
  await expect.element(page.getByRole('status', { name: 'Media playing' })).toBeInTheDocument();
  expect(getActions()).toEqual([]);

  show({ focusCommandPending: false, focusControlError: true });
  await expect.element(button('Focus Timer · Failed')).toHaveTextContent('Failed');
});

test('the end of a run is confirmed before another one starts, even while the timer is busy', async () => {
  const alert = { id: 7, mode: 'break', strong: false, actualSeconds: 300 };
  // Stored before the rail opens, so that it finds the alert when it starts.
  localStorage.setItem('nefo-timer-alert', JSON.stringify(alert));
  const { getActions } = await openRail({ focusCommandPending: true });
  await button('Focus Timer · Break Over · Confirm').click();
  await expect.element(button('Focus Timer · Focus · Not started · Start Focus')).toBeVisible();
  // Confirming keeps the key and stores the JSON text `null`, so a reader must expect that value
  // as well as a missing key.
  expect(localStorage.getItem('nefo-timer-alert')).toBe('null');
  expect(getActions()).toEqual([
    { action: 'confirm-timer-alert' },
    { action: 'compact-timer', visible: false },
    { action: 'timer-alert', pending: false },
  ]);
});

test('the resting dock has no running animation, even while media play', async () => {
  const closed: Partial<EdgeDockState> = { railMode: 'collapsed', railProgress: 0 };
  const media = { boardMediaAvailable: true, boardPlaying: true };
  const { show } = await openRail({ locating: true, ...media });
  const countMoving = () =>
    document.getAnimations().filter(({ playState }) => playState === 'running').length;
  // Proves that there is something to stop. Without this count, the test would also pass on a page
  // that never had an animation.
  expect(countMoving()).toBeGreaterThan(4);
  show({ ...closed, ...media, locating: false });
  await expect.poll(countMoving).toBe(0);
});

test('the keyboard gets from the handle into the rail, which then stays open', async () => {
  const { getActions, forgetActions, show } = await openRail({
    railMode: 'collapsed',
    railProgress: 0,
  });
  // While the rail is closed its `nav` is inert, so Tab reaches the handle and skips the hidden
  // buttons.
  await userEvent.keyboard('{Tab}');
  await expect.element(button(/^Sidebar$/)).toHaveFocus();
  show({ railMode: 'expanded', railProgress: 0.5 });
  // At 0.5 the handle is still in use. Only this step crosses the limit of 0.8, where the handle
  // becomes inert and the focus has to move on to the grip.
  show({ railProgress: 1 });
  await expect.element(grip).toHaveFocus();
  expect(getActions()).toEqual([{ action: 'keyboard', isInRail: true }]);
  forgetActions();
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}');
  await expect.poll(getActions).toEqual([{ action: 'keyboard', isInRail: false }]);
});

test('the half-open rail ignores presses', async () => {
  const { getActions, show } = await openRail();
  show({ railProgress: 0.7 });
  await expect.element(page.getByRole('navigation')).toHaveStyle({ opacity: '0.7' });
  // Pressed by raw coordinates, because a locator's click would wait for the inert button to
  // accept it.
  await drag(button('Calendar'), 0, 0);
  await drag(button('Keep open'), 0, 0);
  expect(getActions()).toEqual([]);
});
