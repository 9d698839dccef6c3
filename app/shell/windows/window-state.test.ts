/*
 * Checks how a stored window state is fitted into a display, and when a changing window is saved.
 * The first part is a table of stored state, work area and result. The second sends events to
 * trackWindowState by hand and moves the clock with `pass`.
 */
import { expect, test } from 'vitest';
import { createPlayedClock } from '../runtime/chromium/playedClock';
import { createEvents } from '../runtime/createEvents';
import type { Cancellable, Rectangle, ShellWindow, WindowEvent } from '../runtime/desktopRuntime';
import { DEFAULT_MAIN_WINDOW_STATE, fitWindowState, trackWindowState } from './window-state';

const LAPTOP = { x: 0, y: 25, width: 1440, height: 875 };

// On LAPTOP a width of 1000 allows an x of at most 0 + 1440 - 1000 = 440. Centring a height of 800
// gives 25 + 75 / 2 = 62.5, rounded to 63.
test.each<[string, unknown, Rectangle, Rectangle & { isMaximized: boolean }]>([
  [
    'one on a display left of the first stays as it is',
    { x: -1500, y: 80, width: 1000, height: 700, isMaximized: true },
    { x: -1920, y: 25, width: 1920, height: 1055 },
    { x: -1500, y: 80, width: 1000, height: 700, isMaximized: true },
  ],
  [
    'one whose display is gone comes back as a whole',
    { x: 2500, y: 900, width: 1000, height: 700 },
    LAPTOP,
    { x: 440, y: 200, width: 1000, height: 700, isMaximized: false },
  ],
  [
    'one that was made too narrow to work in gets wider',
    { x: 900, y: 25, width: 700, height: 875 },
    LAPTOP,
    { x: 540, y: 25, width: 900, height: 875, isMaximized: false },
  ],
  [
    'on a small display none is larger than that',
    null,
    { x: 0, y: 25, width: 800, height: 575 },
    { x: 0, y: 25, width: 800, height: 575, isMaximized: false },
  ],
  [
    'damaged fields count as missing',
    { x: 'left', y: null, width: Number.NaN, height: '700' },
    LAPTOP,
    { x: 120, y: 63, width: 1200, height: 800, isMaximized: false },
  ],
])('%s', (_rule, stored, workArea, fitted) => {
  expect(fitWindowState(stored, workArea, DEFAULT_MAIN_WINDOW_STATE)).toEqual(fitted);
});

test('a window is saved once it rests, and at once when it is to close', async () => {
  const { clock, pass } = createPlayedClock(async () => {});
  const { on, emit } = createEvents<Record<WindowEvent, [Cancellable]>>();
  const hear = (event: WindowEvent) => emit(event, { cancel() {} });
  let isDestroyed = false;
  let saved = 0;
  const window = { on, isDestroyed: () => isDestroyed } as ShellWindow;
  trackWindowState(window, () => saved++, clock);

  // These 400 ms are longer than the delay, yet nothing is saved, since each event starts the wait
  // anew.
  for (let step = 0; step < 20; step++) {
    hear('move');
    hear('resize');
    await pass(20);
  }
  expect(saved).toBe(0);
  // The last event came at 380 ms, so 20 + 230 makes the full 250 ms.
  await pass(230);
  expect(saved).toBe(1);

  // The close ends the wait that the move began, so the next second adds no further save.
  hear('move');
  hear('close');
  expect(saved).toBe(2);
  await pass(1000);
  expect(saved).toBe(2);

  hear('resize');
  isDestroyed = true;
  hear('closed');
  await pass(1000);
  expect(saved).toBe(2);
});
