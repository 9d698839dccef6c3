/*
 * Checks the dock at the top edge of the display by sending it actions and reading back what it
 * did to its fake window. Two sizes must be told apart: the frame of the window, which is large
 * and seldom changes, and the surface in the dock's state, which is the island drawn within it.
 * Most expected numbers follow from the fake display of 1440 by 900 points with a work area that
 * starts at 25. Time and pointer move when a test says so.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { Display } from '../runtime/desktopRuntime';
import type { EdgeDockOptions } from './dock-state';
import { openDock } from './fake-dock';

beforeEach(() => void vi.useFakeTimers());

const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);

async function openIsland(options?: Partial<EdgeDockOptions>) {
  const play = await openDock(options);
  play.dock.setMode('island');
  // Moves no time, but lets pending promises settle before the test looks at the island.
  await pass(0);
  const getSurface = () => {
    // Reads the state anew at each call, so one getSurface serves for the whole test.
    const { islandSurfaceWidth, islandSurfaceHeight } = play.dock.state();
    return [islandSurfaceWidth, islandSurfaceHeight];
  };
  return { ...play, getSurface };
}

/** Plays the native helper on a laptop with a notch. */
function playNotch() {
  const placeIslandWindow = vi.fn<NonNullable<EdgeDockOptions['placeIslandWindow']>>(
    (window, bounds) => {
      // Places the window as asked and reports its top, so the dock finds it exactly where it
      // wanted it.
      window.setBounds(bounds);
      return bounds.y;
    },
  );
  const getDisplayLayouts = async () => [{ id: 1, notchWidth: 186, notchHeight: 38 }];
  return { placeIslandWindow, getDisplayLayouts };
}

/**
 * Lies left of and above the origin, so a frame that forgets the display's offset shows up. It
 * keeps the id 1, by which the notch's layout is found.
 */
const LEFT_ABOVE: Display = {
  id: 1,
  bounds: { x: -1440, y: -900, width: 1440, height: 900 },
  workArea: { x: -1440, y: -862, width: 1440, height: 862 },
};

test('the island changes its size within a window that stays as it is', async () => {
  const { rail, panel, getSurface, ask } = await openIsland();
  const moves = vi.fn();
  panel.on('move', moves);
  expect([rail.isVisible(), panel.isVisible()]).toEqual([false, true]);
  // The width is that of an open module, centred: (1440 - 480) / 2 = 480. The height reaches down
  // to the end of the work area, 900 - 25 = 875, as that is more than the largest island needs,
  // 100 + 520.
  expect(panel.getBounds()).toEqual({ x: 480, y: 25, width: 480, height: 875 });
  expect(getSurface()).toEqual([224, 28]);
  ask({ action: 'pin' });
  ask({ action: 'select', module: 'focus' });
  // The toolbar takes 28 + 40 = 68 points and the module 520, its upper limit, as 900 - 25 - 68 -
  // 8 = 799 would be free. The line of the focus task then adds 32.
  expect(getSurface()).toEqual([480, 588]);
  ask({ action: 'focus-task', visible: true });
  expect(getSurface()).toEqual([480, 620]);
  ask({ action: 'focus-task', visible: false });
  ask({ action: 'collapse' });
  // Without a module, the toolbar alone is left, 320 wide and 68 high.
  expect(getSurface()).toEqual([320, 68]);
  expect(panel.isVisible()).toBe(true);
  expect(moves).not.toHaveBeenCalled();

  ask({ action: 'placement', side: 'right' });
  expect([rail.isVisible(), panel.isVisible()]).toEqual([true, false]);
  expect(getSurface()).toEqual([undefined, undefined]);
});

test('around a notch, the island is as large as its content needs, and stays over the menu bar', async () => {
  const notch = playNotch();
  const { dock, panel, getSurface, setDisplays, ask } = await openIsland(notch);
  setDisplays([LEFT_ABOVE]);
  await pass(0);
  // With the helper, the window starts at the top of the display, -900, and not at that of the
  // work area, -862.
  expect(panel.getBounds()).toEqual({ x: -960, y: -900, width: 480, height: 900 });
  expect(getSurface()).toEqual([186, 38]);
  ask({ action: 'compact-timer', visible: true });
  // The timer widens the island by 148 and heightens its band by 6. The task below adds 32 in
  // height but no further width, since the status width is counted once.
  expect(getSurface()).toEqual([334, 44]);
  ask({ action: 'focus-task', visible: true });
  expect(getSurface()).toEqual([334, 76]);
  expect(dock.state()).toMatchObject({ islandTaskTop: 44, toolbarHeight: 116, islandInset: 38 });
  ask({ action: 'compact-timer', visible: false });
  ask({ action: 'focus-task', visible: false });
  dock.frames.setRailMode('near');
  // Near the pointer, a capsule would grow by 4 points; an island around a notch does not.
  expect(getSurface()).toEqual([186, 38]);

  // After its level has changed, a window moves with the workspaces until it is placed again.
  notch.placeIslandWindow.mockClear();
  dock.frames.layout();
  expect(notch.placeIslandWindow).toHaveBeenCalledExactlyOnceWith(panel, panel.getBounds(), true);
  expect(panel.level).toHaveBeenLastCalledWith('screen-saver', 1);
  ask({ action: 'placement', side: 'left' });
  expect(notch.placeIslandWindow).toHaveBeenCalledWith(panel, expect.anything(), false);
  expect(panel.level).toHaveBeenLastCalledWith('floating');
});

// Each case ends in an inset of 0: no layout, a layout whose id does not match, and a height that
// Number turns into NaN.
test.each([
  ['nothing', []],
  ['another display', [{ id: 7, notchWidth: 186, notchHeight: 38 }]],
  ['no number', [{ id: 1, notchWidth: 186, notchHeight: 'high' }]],
])('where the helper knows %s of a notch, the island is a capsule', async (_what, layouts) => {
  const getDisplayLayouts = async () => layouts;
  const { panel, getSurface } = await openIsland({ ...playNotch(), getDisplayLayouts });
  expect(getSurface()).toEqual([224, 28]);
  // The helper is still there, so the island sits at the top of the display, 0, and not at 25.
  expect(panel.getBounds().y).toBe(0);
});

test('the island swings into its size, and can change to another size halfway without a jump', async () => {
  const { dock, panel, getSurface, ask } = await openIsland({ reducedMotion: false });
  ask({ action: 'pin' });
  ask({ action: 'select', module: 'board' });
  // No time has passed, so the spring has not yet moved.
  expect(getSurface()).toEqual([224, 28]);
  await pass(80);
  const [width, height = 0] = getSurface();
  expect(height).toBeGreaterThan(28);
  expect(height).toBeLessThan(588);
  ask({ action: 'select', module: 'focus' });
  expect(getSurface()).toEqual([width, height]);
  let highest = 0;
  for (let frame = 0; frame < 30; frame++) {
    await pass(16);
    highest = Math.max(highest, getSurface()[1] ?? 0);
  }
  // The spring alone would swing some 20 points too far. getDrawnSize stops it at 6 beyond the
  // target: 588 + 6 = 594.
  expect(highest).toBe(594);
  expect(getSurface()).toEqual([480, 588]);
  panel.page.send.mockClear();
  await pass(2000);
  // Once at rest, the island sends its page nothing more, so the animation does not run on idly.
  expect(panel.page.send).not.toHaveBeenCalled();

  ask({ action: 'collapse' });
  await pass(140 + 48);
  expect(getSurface()[1]).toBeGreaterThan(68);
  ask({ action: 'motion', reduced: true });
  // Switching to reduced motion ends the swing at once, at its target.
  expect(getSurface()).toEqual([320, 68]);
  ask({ action: 'motion', reduced: false });

  ask({ action: 'select', module: 'board' });
  await pass(48);
  // Leaves the top edge in the middle of a swing. The animation's timer has to stop with it, and
  // the panel must stay in the frame it has at the side.
  ask({ action: 'placement', side: 'left' });
  const frame = panel.getBounds();
  await pass(300);
  expect(panel.getBounds()).toEqual(frame);
  expect(dock.timers.isRunning('islandAnimation')).toBe(false);
});

test('a click beside the island reaches what lies below it', async () => {
  const { dock, panel, windows, movePointer } = await openIsland();
  const told = () => panel.clickThrough.mock.calls;
  // Within the window, which starts at 480, but left of the capsule, which spans 608 to 832.
  movePointer(488, 30);
  await pass(40);
  expect(told().at(-1)).toEqual([true, { hearsMoves: true }]);
  expect(dock.isHandlingActivation()).toBe(false);
  const before = told().length;
  await pass(1000);
  // The window is told on a change, not at each look at the pointer.
  expect(told()).toHaveLength(before);
  movePointer(720, 30);
  await pass(40);
  expect(told().at(-1)).toEqual([false, { hearsMoves: true }]);
  expect(dock.isHandlingActivation()).toBe(true);

  // A new panel takes the pointer everywhere until it is told otherwise.
  movePointer(488, 30);
  await pass(400);
  panel.pageEvents.emit('failure');
  dock.frames.layout();
  await pass(40);
  expect(windows.panel).not.toBe(panel);
  // The new window has a recorder of its own, so this call was made for it and not for the old
  // panel.
  expect(windows.panel?.clickThrough).toHaveBeenLastCalledWith(true, { hearsMoves: true });
});

test('a video floats anywhere on the display, and takes clicks there', async () => {
  const { dock, panel, getSurface, movePointer, ask } = await openIsland({ reducedMotion: false });
  const bounds = { x: 30, y: 600, width: 320, height: 180 };
  ask({ action: 'floating-media', id: 'video:a', bounds });
  ask({ action: 'floating-media', id: 'video:b', bounds: { ...bounds, x: 900 } });
  // Covers the whole display, menu bar included, so that a player can lie anywhere. The offset of
  // 25 keeps the island where it was.
  expect(panel.getBounds()).toEqual({ x: 0, y: 0, width: 1440, height: 900 });
  // The island itself stays below the menu bar.
  expect(dock.state().islandViewportOffsetY).toBe(25);
  expect(dock.island.islandHitBounds()).toEqual({ x: 608, y: 25, width: 224, height: 28 });
  // Inside the first video, which spans 30 to 350 across and 600 to 780 down.
  movePointer(40, 610);
  await pass(40);
  expect(panel.clickThrough).toHaveBeenLastCalledWith(false, { hearsMoves: true });
  expect(getSurface()).toEqual([224, 28]);

  panel.emit('enterPageFullScreen');
  dock.frames.layout();
  panel.emit('leavePageFullScreen');
  expect(panel.isSimpleFullScreen()).toBe(false);
  ask({ action: 'floating-media', id: 'video:a', bounds: null });
  // The second video is still there, so the window stays as wide as the display until that one is
  // removed too.
  expect(panel.getBounds().width).toBe(1440);
  ask({ action: 'floating-media', id: 'video:b', bounds: null });
  expect(panel.getBounds()).toEqual({ x: 480, y: 25, width: 480, height: 875 });

  // A page that is loaded anew has no floating players.
  ask({ action: 'floating-media', id: 'video:a', bounds });
  await pass(40);
  expect(panel.clickThrough).toHaveBeenLastCalledWith(false, { hearsMoves: true });
  panel.pageEvents.emit('leave');
  expect(panel.clickThrough).toHaveBeenLastCalledWith(true, { hearsMoves: true });
  // Without players, the window shrinks back and the pointer at 40 is outside the island again.
  expect(panel.getBounds().width).toBe(480);
});
