/*
 * Plays whole drags against a fake dock: the pointer is moved, the page's actions are asked for,
 * and the bounds and state of the windows are compared. A drag starts at the pointer's current
 * place, so each test moves the pointer before it starts one. Tests that look at intermediate
 * phases turn reduced motion off and then advance the fake clock. Together they cover sliding
 * along an edge, detaching, cancelling, settling, and changing between rail, island and displays.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { DISPLAY, openDock } from './fake-dock';

beforeEach(() => void vi.useFakeTimers());

const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);

test('the rail slides along its edge with the pointer, however far that moves inward', async () => {
  const { dock, rail, panel, movePointer, ask, readFile } = await openDock();
  movePointer(1410, 400);
  ask({ action: 'select', module: 'board' });
  movePointer(1410, 410);
  // `offsetY` is the distance that the pointer had already gone when the page noticed the slide.
  // The press was therefore at 410 - 10 = 400.
  ask({ action: 'edge-slide-start', offsetY: 10 });
  movePointer(700, 470);
  expect(ask({ action: 'drag-move' })).toMatchObject({ dragging: false, dragBall: null });
  // From the press at 400 to 470 are 70 points, which take the top from 244 to 314. The pointer's
  // x of 700 has no effect, so the rail stays at 1376.
  expect(rail.getBounds()).toEqual({ x: 1376, y: 314, width: 64, height: 437 });
  ask({ action: 'drag-end' });
  // Sliding closes the module, but needs no settlement, because the rail has never left its edge.
  expect(dock.current).toMatchObject({ side: 'right', active: null, dragSettlement: null });
  expect(panel.isVisible()).toBe(false);
  expect(readFile().position).toBeCloseTo(0.66, 2);
});

test.each([
  ['an upward slide that began 6 points ago', -6, 394, 244],
  ['one that has come back to where the user pressed', 5, 400, 244],
])('%s does not jump', async (_slide, offsetY, y, top) => {
  const { rail, movePointer, ask } = await openDock();
  ask({ action: 'enter', surface: 'rail' });
  // The pointer stands where the slide was noticed, not where it began: at 394 in the first case,
  // at 405 in the second.
  movePointer(1410, 400 + offsetY);
  ask({ action: 'edge-slide-start', offsetY });
  movePointer(1410, y);
  ask({ action: 'drag-move' });
  // The top follows the distance from the press at 400. The first case gives 244 - 6 = 238,
  // although the pointer has not moved since the start. The second is back at 400 and gives 244
  // again.
  expect(rail.getBounds().y).toBe(top + y - 400);
});

test('the rail leaves its edge when it is pulled inward, and goes back if the drag is cancelled', async () => {
  const { dock, rail, panel, windows, movePointer, ask } = await openDock();
  movePointer(1410, 300);
  ask({ action: 'select', module: 'board' });
  const open = rail.getBounds();
  ask({ action: 'drag-start', allowDetach: true });
  // From 1410 this is 12 points inward, too little to detach the rail. The next move, to 1358,
  // makes it 52, which is enough.
  movePointer(1398, 330);
  expect(ask({ action: 'drag-move' })).toMatchObject({ dragging: false });
  movePointer(1358, 330);
  expect(ask({ action: 'drag-move' })).toMatchObject({ dragging: true, dragBall: { x: 24 } });
  movePointer(1000, 400);
  ask({ action: 'drag-move' });
  // The ball's centre lies 24 points from the window's left edge, so a pointer at 1000 puts the
  // window at 976.
  expect(rail.getBounds()).toMatchObject({ x: 976, width: 106 });
  // The receiver is loaded now, so that it can be shown as soon as the pointer is near an edge.
  expect(windows.receiver?.isVisible()).toBe(false);
  await pass(1000);
  expect(panel.isVisible()).toBe(false);

  // Neither a pointer that leaves the page nor a new layout may move or close the dock in the
  // middle of a drag.
  ask({ action: 'leave' });
  dock.frames.layout();
  await pass(1000);
  expect(rail.getBounds().x).toBe(976);
  ask({ action: 'drag-cancel' });
  // Cancelling restores the exact bounds from before the drag, and the module that was open as
  // well.
  expect(rail.getBounds()).toEqual(open);
  expect(panel.isVisible()).toBe(true);
  expect(dock.current).toMatchObject({ side: 'right', position: 0.5, active: 'board' });
});

test('a drag keeps a module that was closing, and the module closes after the drag', async () => {
  const { dock, movePointer, ask } = await openDock({ reducedMotion: false });
  ask({ action: 'select', module: 'board' });
  await pass(200);
  ask({ action: 'collapse' });
  // Stops in the middle of the closing, so that the drag begins while the panel is still on its
  // way out.
  await pass(50);
  ask({ action: 'drag-start' });
  ask({ action: 'drag-cancel' });
  await pass(300);
  expect(dock.state()).toMatchObject({ active: 'board', panelPhase: 'open', railMode: 'expanded' });
  // The pointer is now far from the dock, so the usual closing takes over again after the drag.
  movePointer(300, 800);
  await pass(1000);
  expect(dock.state()).toMatchObject({ active: null, railMode: 'collapsed' });
});

test('the receiver shows where the dock will lie, and the dropped dock settles there', async () => {
  const { dock, rail, windows, movePointer, ask } = await openDock({ reducedMotion: false });
  ask({ action: 'select', module: 'board' });
  await pass(200);
  movePointer(1400, 300);
  ask({ action: 'drag-start' });
  // 20 points from the left edge are near enough for the receiver to show.
  movePointer(20, 500);
  ask({ action: 'drag-move' });
  const { receiver, release } = windows;
  expect(dock.state()).toMatchObject({ receiverPhase: 'near', receiverSide: 'left' });
  expect(receiver?.getBounds()).toEqual({ x: 0, y: 417, width: 16, height: 168 });
  expect(receiver?.clickThrough).toHaveBeenLastCalledWith(true);
  // Away from the edge the receiver goes idle at once, but its window stays until the animation is
  // over, hence the wait of 220 ms.
  movePointer(300, 600);
  ask({ action: 'drag-move' });
  expect(dock.state().receiverPhase).toBe('idle');
  await pass(220);
  expect(receiver?.isVisible()).toBe(false);

  // Taken before the drop, because the settlement has to report where the dragged window was.
  const dragged = rail.getBounds();
  ask({ action: 'drag-end' });
  const { dragSettlement } = dock.state();
  // The pointer is at x 300, too far for the receiver to be near, and yet the drop goes to the
  // left edge.
  expect(dock.state()).toMatchObject({
    side: 'left',
    receiverPhase: 'accepted',
    receiverSide: 'left',
  });
  // `from` is the ball of 48 points around the pointer at (300, 600): 300 - 24 = 276 and 600 - 24
  // = 576.
  expect(dragSettlement).toEqual({
    id: 1,
    surface: 'rail',
    from: { x: 276, y: 576, width: 48, height: 48 },
    to: dragSettlement?.target,
    target: expect.objectContaining({ x: 0, width: 64 }),
    viewport: dragSettlement?.target,
    sourceSurface: 'release',
    sourceViewport: dragged,
  });
  // The rail and the released logo stay hidden until their pages are ready to draw them.
  ask({ action: 'settlement-ready', id: 7 });
  // The id 7 belongs to no settlement, since the current one has the id 1, so nothing may be shown
  // yet.
  expect([rail.isVisible(), release?.isVisible()]).toEqual([false, false]);
  ask({ action: 'settlement-ready', id: 1 });
  ask({ action: 'release-ready', id: 1 });
  expect([rail.isVisible(), release?.isVisible()]).toEqual([true, true]);
  await pass(260);
  expect(release?.isVisible()).toBe(false);
  expect(dock.state().dragSettlement).toBeNull();
  expect(rail.getBounds().x).toBe(0);
});

test('a module that is chosen while the dock settles stays where it opens', async () => {
  const { dock, panel, movePointer, ask } = await openDock({ reducedMotion: false });
  ask({ action: 'drag-start' });
  movePointer(10, 500);
  ask({ action: 'drag-move' });
  ask({ action: 'drag-end' });
  // Chosen before the settlement has ended, so its end must not put the panel anywhere else.
  ask({ action: 'select', module: 'focus' });
  const frame = panel.getBounds();
  await pass(100);
  // The pointer rests inside the panel, which keeps the module from closing because of a pointer
  // elsewhere.
  movePointer(frame.x + 50, frame.y + 50);
  await pass(300);
  expect(dock.state()).toMatchObject({ active: 'focus', dragSettlement: null });
  expect(panel.getBounds()).toEqual(frame);
});

test('a rail that another program has moved snaps to the nearest edge, and is saved once', async () => {
  const { rail, changes } = await openDock();
  // Drops the changes that opening the dock has caused, so that the check below sees just the one
  // from the move.
  changes.length = 0;
  // Sets the bounds directly, without any drag action, as another program would. The left edge is
  // 10 points away.
  rail.setBounds({ x: 10, y: 200, width: 64, height: 386 });
  await pass(500);
  expect(rail.getBounds().x).toBe(0);
  expect(changes).toEqual([{ enabled: true, side: 'left', source: 'drag-placement' }]);
});

test('a rail that is dropped at the top becomes the island there, in the same panel', async () => {
  const { dock, rail, panel, windows, movePointer, ask } = await openDock({ reducedMotion: false });
  ask({ action: 'select', module: 'board' });
  await pass(200);
  movePointer(1400, 300);
  ask({ action: 'drag-start' });
  movePointer(180, 30);
  ask({ action: 'drag-move' });
  // The receiver is centred on the display, not on the pointer at x 180: 592 + 256 / 2 = 720, half
  // of 1440.
  expect(windows.receiver?.getBounds()).toEqual({ x: 592, y: 25, width: 256, height: 52 });
  ask({ action: 'drag-end' });
  const { dragSettlement, ...state } = dock.state();
  expect(state).toMatchObject({ side: 'top', active: null, receiverSide: 'top' });
  expect(dragSettlement).toMatchObject({
    surface: 'panel',
    to: { x: 560, y: 25, width: 320, height: 68 },
    target: { x: 480, width: 480 },
    viewport: { x: 480, width: 480 },
  });
  // While the dock settles, the rail is already gone and the panel waits for its page.
  expect([rail.isVisible(), panel.isVisible()]).toEqual([false, false]);
  expect(dock.isHandlingActivation()).toBe(true);

  // The dock is shown although no page has answered.
  await pass(300);
  expect([rail.isVisible(), panel.isVisible()]).toEqual([false, true]);
  expect(panel.getBounds()).toEqual(dragSettlement?.target);
  movePointer(100, 800);
  expect(dock.isHandlingActivation()).toBe(false);
});

test('the edges of the display below the dragged dock show where it will lie', async () => {
  const { dock, rail, windows, setDisplays, movePointer, ask } = await openDock();
  // This display lies to the left of the first one, so its coordinates are negative. It reaches
  // from -1000 to 0, and a pointer at -990 is 10 points from its left edge.
  const bounds = { x: -1000, y: -200, width: 1000, height: 900 };
  setDisplays([DISPLAY, { id: 2, bounds, workArea: bounds }]);
  ask({ action: 'enter', surface: 'rail' });
  const open = rail.getBounds();
  // The cancelled drag comes first and has to restore the old place, from which the second one
  // then starts. Only the drop moves the dock to the other display.
  for (const end of ['drag-cancel', 'drag-end'] as const) {
    movePointer(1400, 300);
    ask({ action: 'drag-start' });
    movePointer(-990, 300);
    expect(ask({ action: 'drag-move' })).toMatchObject({ receiverPhase: 'near' });
    expect(windows.receiver?.getBounds()).toMatchObject({ x: -1000, width: 16 });
    ask({ action: end });
    expect(rail.getBounds()).toMatchObject(end === 'drag-end' ? { x: -1000 } : open);
  }
  expect(dock.current.displayId).toBe(2);
});

test('a grip can be pulled across its edge to the display behind it', async () => {
  const { dock, setDisplays, movePointer, ask } = await openDock();
  const bounds = { x: 1440, y: 0, width: 800, height: 600 };
  setDisplays([DISPLAY, { id: 2, bounds, workArea: bounds }]);
  ask({ action: 'enter', surface: 'rail' });
  movePointer(1410, 300);
  ask({ action: 'drag-start', allowDetach: true });
  // Still on the first display, whose last points end at 1440. Being pulled outward does not
  // detach the rail until the pointer has crossed that edge, as it has at 1441.
  movePointer(1439, 300);
  expect(ask({ action: 'drag-move' })).toMatchObject({ dragging: false });
  movePointer(1441, 300);
  expect(ask({ action: 'drag-move' })).toMatchObject({ dragging: true });
  // The second display ends at 1440 + 800 = 2240, so the drop is 40 points from its right edge.
  movePointer(2200, 300);
  ask({ action: 'drag-move' });
  ask({ action: 'drag-end' });
  expect(dock.current).toMatchObject({ side: 'right', displayId: 2 });
});

test.each<['left' | 'right', number, number]>([
  ['left', 300, 0],
  ['right', 1100, 1376],
])('an open island goes to the %s as a rail', async (side, x, railX) => {
  const { dock, rail, panel, windows, movePointer, ask } = await openDock({ reducedMotion: false });
  dock.setMode('island');
  // Pinned, so that the island stays open while time passes.
  ask({ action: 'pin' });
  movePointer(720, 40);
  ask({ action: 'select', module: 'board' });
  await pass(1000);
  const start = panel.getBounds();
  ask({ action: 'drag-start' });
  movePointer(x, 400);
  expect(ask({ action: 'drag-move' })).toMatchObject({ dragging: true, side: 'top' });
  // The window moves exactly as far as the pointer: down by 400 - 40 = 360, and sideways by 300 -
  // 720 = -420 or 1100 - 720 = 380. The side remains `top` until the drop.
  expect(panel.getBounds()).toEqual({ ...start, x: start.x + x - 720, y: start.y + 360 });
  ask({ action: 'drag-end' });
  // On the right, the rail of 64 points ends at the display's edge: 1440 - 64 = 1376.
  expect(dock.state().dragSettlement?.target).toMatchObject({ x: railX, width: 64 });
  expect(rail.isVisible()).toBe(false);
  // No page reports that it is ready here, so the settlement has to finish by time alone.
  await pass(300);
  expect(dock.state()).toMatchObject({ side, active: null });
  expect(rail.getBounds()).toMatchObject({ x: railX, width: 64 });
  expect([rail.isVisible(), panel.isVisible(), windows.release?.isVisible()]).toEqual([
    true,
    false,
    false,
  ]);
});
