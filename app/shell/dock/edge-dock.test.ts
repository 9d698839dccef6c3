/*
 * Drives a whole dock through page actions, pointer moves and window events, and checks the window
 * frames, the state and the saved file that result. The fakes stand in for screen, windows and
 * pages, while the dock's own rules run as they are. Time is simulated, so the delays can be
 * tested to the millisecond. Moving the pointer alone triggers nothing: the dock looks for it
 * every 40 ms, so time has to pass before a move counts. Tests that need the frames in the middle
 * of an animation pass `reducedMotion: false`.
 */
import { mkdirSync, rmSync, writeFileSync } from 'node:fs';
import { beforeEach, expect, test, vi } from 'vitest';
import { createFakeDock, DISPLAY, openDock } from './fake-dock';

beforeEach(() => void vi.useFakeTimers());

/**
 * The async variant also lets promises settle between timers, so `pass(0)` is enough to finish a
 * page load without a delay.
 */
const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);

// All three frames end at x = 1440 (1434 + 6, 1430 + 10, 1376 + 64) and keep their centre near y =
// 463, so the rail grows inward from the edge and evenly up and down.
test('the handle at the edge grows as the pointer comes, opens on contact and folds after it has gone', async () => {
  const { dock, rail, movePointer } = await openDock();
  expect(rail.getBounds()).toEqual({ x: 1434, y: 383, width: 6, height: 160 });
  expect(rail.material).toHaveBeenLastCalledWith('sidebar');
  expect(rail.isVisible()).toBe(true);

  movePointer(1408, 450);
  await pass(40);
  expect(rail.getBounds()).toEqual({ x: 1430, y: 379, width: 10, height: 168 });
  expect(dock.current.active).toBeNull();

  movePointer(1435, 450);
  await pass(40);
  expect(rail.getBounds()).toEqual({ x: 1376, y: 244, width: 64, height: 437 });
  expect(rail.material).toHaveBeenLastCalledWith(null);

  movePointer(1200, 450);
  // The pointer's absence is noticed at the 40 ms check, and the rail then waits another 300 ms.
  // At 339 ms it is still open, and one millisecond later it folds.
  await pass(40 + 299);
  expect(dock.current.railMode).toBe('expanded');
  await pass(1);
  expect(rail.getBounds().width).toBe(6);
});

// A minute holds 1500 proximity checks. Each may lay out or notify only if something has changed,
// or an idle dock would keep its pages busy.
test('a resting pointer moves no window and tells no page anything', async () => {
  const { rail, panel } = await openDock({ reducedMotion: false });
  const moves = vi.fn();
  for (const window of [rail, panel]) window.on('move', moves);
  rail.page.send.mockClear();
  await pass(60_000);
  expect(moves).not.toHaveBeenCalled();
  expect(rail.page.send).not.toHaveBeenCalled();
});

test('a module opens for a pointer that rests on its icon, and stays for one that comes back', async () => {
  const { dock, panel, modules, movePointer, ask, getFocused } = await openDock();
  ask({ action: 'hover', module: 'board' });
  await pass(100);
  ask({ action: 'hover-leave', module: 'board' });
  await pass(300);
  expect(panel.isVisible()).toBe(false);

  ask({ action: 'hover', module: 'calendar', anchorY: 158 });
  await pass(120);
  // A repeated hover on the same icon must not restart the delay: 120 + 119 + 1 = 240 ms count
  // from the first one.
  ask({ action: 'hover', module: 'calendar', anchorY: 158 });
  await pass(119);
  expect(dock.current.active).toBeNull();
  await pass(1);
  expect(panel.isVisible()).toBe(true);
  // A preview must not take the focus from the window in which the user is working.
  expect(getFocused()).toBeUndefined();
  expect(panel.getBounds()).toEqual({ x: 776, y: 123, width: 600, height: 680 });
  // The icon's centre is at 244 + 158 = 402 on the screen. Less the panel's top of 122.5, which
  // its frame rounds to 123, this gives 279.5 within the panel.
  expect(dock.state()).toMatchObject({ active: 'calendar', pointerY: 244 + 158 - 122.5 });

  // Between the rail and the panel, the pointer is over neither for a moment.
  ask({ action: 'leave' });
  // 150 ms is less than the closing delay, so the `enter` that follows still comes in time to keep
  // the panel.
  await pass(150);
  ask({ action: 'enter' });
  movePointer(900, 400);
  await pass(1000);
  expect(dock.current.active).toBe('calendar');
  movePointer(300, 400);
  await pass(340);
  expect(dock.current).toMatchObject({ active: null, panelPhase: 'closed' });
  expect(panel.isVisible()).toBe(false);
  expect(modules).toEqual(['calendar']);
});

test('a click keeps a preview and takes the focus, and the next one closes it', async () => {
  const { dock, panel, modules, movePointer, ask, getFocused } = await openDock();
  movePointer(1400, 400);
  ask({ action: 'peek', module: 'board' });
  ask({ action: 'select', module: 'board' });
  expect(getFocused()).toBe(panel);
  // The pointer still rests on the icon.
  ask({ action: 'peek', module: 'board' });
  // This select closes the module because it was already kept. If the second peek had turned it
  // back into a preview, the click would only keep it again.
  ask({ action: 'select', module: 'board' });
  expect(dock.current).toMatchObject({ active: null, railMode: 'collapsed' });
  expect(panel.isVisible()).toBe(false);
  expect(modules).toEqual(['board']);
});

test('a pinned rail keeps what is open or used, and nothing that the pointer opens in passing', async () => {
  const { dock, panel, ask } = await openDock();
  ask({ action: 'peek', module: 'focus' });
  // Pinning also keeps the module that is open at that moment, although it was only a preview.
  ask({ action: 'pin' });
  await pass(1000);
  expect(dock.current.active).toBe('focus');
  ask({ action: 'peek', module: 'notes' });
  await pass(1000);
  expect(dock.current).toMatchObject({ active: null, railMode: 'expanded' });
  expect(panel.isVisible()).toBe(false);
  ask({ action: 'peek', module: 'notes' });
  // Using the panel turns the preview into a kept module. Without this, `notes` would close like
  // the preview before it.
  ask({ action: 'use' });
  await pass(1000);
  expect(dock.current.active).toBe('notes');
});

test('the rail stays open without the pointer while the keyboard is used in it', async () => {
  const { dock, rail, ask } = await openDock();
  ask({ action: 'enter', surface: 'rail' });
  ask({ action: 'keyboard', isInRail: true });
  await pass(1000);
  expect(dock.current.railMode).toBe('expanded');
  // When the rail's page goes away, `hasKeyboard` is reset. The page can no longer report that the
  // focus has left, so the rail would otherwise stay open.
  rail.pageEvents.emit('leave');
  await pass(1000);
  expect(dock.current.railMode).toBe('collapsed');

  // A collapse ends the keyboard's hold as well, so a later `enter` doesn't leave the rail open
  // for good.
  ask({ action: 'keyboard', isInRail: true });
  ask({ action: 'collapse' });
  ask({ action: 'enter', surface: 'rail' });
  await pass(1000);
  expect(dock.current.railMode).toBe('collapsed');
});

test('a panel that is fading out comes back with its module', async () => {
  const { dock, panel, ask } = await openDock({ reducedMotion: false });
  ask({ action: 'peek', module: 'board' });
  await pass(64);
  ask({ action: 'collapse' });
  expect(dock.state().panelPhase).toBe('closing');
  // After 64 ms the fade is still running, so `enter` can bring the same module back. Later, 160
  // ms are enough for it to finish.
  await pass(64);
  ask({ action: 'enter' });
  expect(dock.state()).toMatchObject({ panelPhase: 'open', active: 'board' });
  ask({ action: 'collapse' });
  await pass(160);
  expect(dock.state()).toMatchObject({ panelPhase: 'closed', active: null });
  expect(panel.isVisible()).toBe(false);
});

test('the rail can turn back in the middle of its animation without a jump', async () => {
  const { dock, rail } = await openDock({ reducedMotion: false });
  dock.frames.setRailMode('expanded');
  expect(rail.getBounds().width).toBe(6);
  await pass(64);
  const { width } = rail.getBounds();
  expect(width).toBeGreaterThan(6);
  expect(width).toBeLessThan(64);
  // Turning back starts from the width that the rail has now. Starting from 64 would make it jump.
  dock.frames.setRailMode('collapsed');
  expect(rail.getBounds().width).toBe(width);
  await pass(160);
  expect(rail.getBounds().width).toBe(6);
  expect(dock.current.railProgress).toBe(0);
});

test('an alert of the timer shows the rail until the user has seen it', async () => {
  const { dock, movePointer, ask } = await openDock();
  ask({ action: 'timer-alert', pending: true });
  ask({ action: 'leave' });
  await pass(400);
  expect(dock.current).toMatchObject({ railMode: 'expanded', active: null });
  movePointer(1400, 400);
  // Confirming folds the rail under the resting pointer, and the next `enter` is ignored. Only
  // after a check has seen the pointer outside, at x = 700, does the rail open again.
  ask({ action: 'confirm-timer-alert' });
  ask({ action: 'enter', surface: 'rail' });
  expect(dock.current.railMode).toBe('collapsed');
  movePointer(700, 400);
  await pass(40);
  ask({ action: 'enter', surface: 'rail' });
  expect(dock.current.railMode).toBe('expanded');
});

test('a chosen mode shows where the dock is, each time for four seconds', async () => {
  const { dock, windows, changes, readFile } = createFakeDock();
  dock.setMode('sidebar');
  await pass(3000);
  expect(windows.rail?.getBounds()).toMatchObject({ x: 1416, width: 24 });
  // The second call restarts the four seconds at 3000 ms, so they end at 7000 ms and the dock is
  // still shown at 6000 ms.
  dock.setMode('sidebar');
  await pass(3000);
  expect(dock.current.locating).toBe(true);
  await pass(1000);
  expect(windows.rail?.getBounds()).toMatchObject({ x: 1434, width: 6 });

  const placed = { enabled: true, position: 0.5, displayId: 1, pinned: false };
  expect(readFile()).toEqual({ ...placed, side: 'right' });
  dock.setMode('island');
  expect(readFile()).toEqual({ ...placed, side: 'top' });
  dock.setEnabled(false, 'menu-island');
  // The repeated sidebar mode is missing here, since a change is reported only when the dock is
  // switched or its side differs from the last report.
  expect(changes).toEqual([
    { enabled: true, side: 'right', source: 'menu-sidebar' },
    { enabled: true, side: 'top', source: 'menu-island' },
    { enabled: false, side: 'top', source: 'menu-island' },
  ]);
});

// Each value is mended by itself: position 7 is clamped to 1, while an unknown side and a `pinned`
// that is no boolean fall back to their defaults.
test.each<[string, object | string, object]>([
  [
    'a pinned rail comes back open',
    { enabled: true, side: 'left', pinned: true },
    { enabled: true, side: 'left', railMode: 'expanded' },
  ],
  [
    'what is out of range is mended',
    { side: 'below', position: 7, pinned: 1 },
    { side: 'right', position: 1, pinned: false },
  ],
  [
    'a damaged file is a first start',
    '{"enabled":tr',
    { enabled: false, side: 'right', position: 0.5 },
  ],
])('%s', (_rule, file, expected) => {
  const { dock, statePath } = createFakeDock();
  writeFileSync(statePath, typeof file === 'string' ? file : JSON.stringify(file));
  dock.restore();
  expect(dock.current).toMatchObject(expected);
});

test('the dock goes to the primary display when its own is gone, but not while there is none', async () => {
  const bounds = { x: 1440, y: 0, width: 800, height: 600 };
  const both = [DISPLAY, { id: 2, bounds, workArea: bounds }];
  const { dock, rail, setDisplays } = await openDock();
  setDisplays(both);
  dock.current.displayId = 2;
  dock.frames.layout();
  expect(rail.getBounds().x).toBe(2234);
  // Having no display at all is treated as passing. If the dock chose a new display now, it would
  // not be back at 2234 (1440 + 800 - 6) when both return.
  setDisplays([]);
  await pass(100);
  expect(rail.getBounds().x).toBe(2234);
  setDisplays(both);
  expect(rail.getBounds().x).toBe(2234);
  setDisplays([DISPLAY]);
  expect(rail.getBounds().x).toBe(1434);
  expect(dock.current.displayId).toBe(1);
});

test('the dock answers its own pages, but not the frames within them', async () => {
  const { dock, ask, isHandled } = await openDock();
  expect(ask({ action: 'get' })).toMatchObject({ success: true, side: 'right' });
  const refused = { success: false };
  expect(ask({ action: 'select', module: 'board' }, { pageId: 0 })).toEqual(refused);
  expect(ask({ action: 'select', module: 'board' }, { isTopFrame: false })).toEqual(refused);
  // `toString` is inherited by every ordinary object, so a plain lookup among the actions would
  // find it. Only the actions' own keys count.
  for (const payload of [
    undefined,
    {},
    { action: 'toString' },
    { action: 'select', module: 'x' },
  ]) {
    expect(ask(payload as never)).toEqual(refused);
  }
  expect(dock.current.active).toBeNull();
  dock.dispose();
  expect(isHandled()).toBe(false);
});

test('a dock that ends during a drag removes its windows and timers, and saves its place', async () => {
  const { dock, rail, panel, movePointer, ask, readFile } = await openDock({
    reducedMotion: false,
  });
  ask({ action: 'select', module: 'board' });
  ask({ action: 'drag-start' });
  // x = 700 lies left of the middle at 720, and y = 300 is too far down for the top edge, so the
  // drop goes to the left.
  movePointer(700, 300);
  ask({ action: 'drag-move' });
  ask({ action: 'drag-end' });
  ask({ action: 'select', module: 'focus' });
  dock.dispose();
  expect([rail.isDestroyed(), panel.isDestroyed()]).toEqual([true, true]);
  // Ending the timers also blocks new ones, which matters because closing windows still send
  // events.
  expect(vi.getTimerCount()).toBe(0);
  expect(readFile()).toMatchObject({ enabled: true, side: 'left' });
});

test.each(['sidebar', 'island'] as const)(
  'a player that fills the screen keeps its panel as it is (%s)',
  async (mode) => {
    const { dock, panel, movePointer, ask } = await openDock();
    dock.setMode(mode);
    ask({ action: 'select', module: 'board' });
    const frame = panel.getBounds();
    panel.emit('enterPageFullScreen');
    expect(panel.isSimpleFullScreen()).toBe(true);
    // Counting starts after fullscreen has begun. From here on, neither the distant pointer, nor a
    // layout, nor the blur may move or close the panel.
    const moves = vi.fn();
    panel.on('move', moves);
    movePointer(10, 800);
    dock.frames.layout();
    panel.emit('blur');
    await pass(1000);
    expect(moves).not.toHaveBeenCalled();
    expect([dock.current.active, panel.isVisible()]).toEqual(['board', true]);

    panel.emit('leavePageFullScreen');
    expect(panel.isSimpleFullScreen()).toBe(false);
    expect(panel.getBounds()).toEqual(frame);
    // The pointer is still far away, so the usual closing applies again once the player has left
    // fullscreen.
    await pass(1000);
    expect(dock.current.active).toBeNull();
  },
);

test('the dock can be switched off and on while a player fills the screen', async () => {
  const { dock, rail, panel, ask } = await openDock();
  ask({ action: 'select', module: 'board' });
  panel.emit('enterPageFullScreen');
  // Switching off asks the page to leave fullscreen, and the fake answers with the event that a
  // real page would cause.
  panel.page.run.mockImplementation(async () => panel.emit('leavePageFullScreen'));
  dock.setEnabled(false);
  await pass(0);
  expect([rail.isVisible(), panel.isVisible()]).toEqual([false, false]);
  dock.setEnabled(true);
  expect([rail.isVisible(), rail.getBounds().width]).toEqual([true, 6]);
});

test('a panel whose page does not load is replaced by a new one', async () => {
  const { dock, panel, windows, ask } = await openDock();
  panel.pageEvents.emit('failure');
  expect(panel.isDestroyed()).toBe(true);
  ask({ action: 'select', module: 'board' });
  // The new panel is shown only once its page has loaded, which takes a settled promise here.
  await pass(0);
  expect(windows.panel).not.toBe(panel);
  expect([windows.panel?.isVisible(), dock.current.active]).toEqual([true, 'board']);
});

test('a dock that cannot be saved ends all the same', async () => {
  const onError = vi.fn();
  const { dock, rail, statePath } = await openDock({ onError });
  rmSync(statePath);
  // A directory at the file's path makes the save fail. The error is reported once, and the
  // windows and timers are still removed.
  mkdirSync(statePath);
  dock.dispose();
  expect(onError).toHaveBeenCalledOnce();
  expect(rail.isDestroyed()).toBe(true);
  expect(vi.getTimerCount()).toBe(0);
});
