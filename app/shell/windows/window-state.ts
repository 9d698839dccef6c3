/*
 * Restores a window's bounds from stored data and reports when they should be saved again.
 * fitWindowState accepts anything, falls back field by field, then has fitBounds shrink and shift
 * the window into the work area. trackWindowState works apart from that: it listens to the window
 * and calls `save` after a pause or on closing.
 */
import { isRecord } from '../../src/utils/isRecord';
import { roundStored } from '../files/round-stored';
import type { Clock, Point, Rectangle, ShellWindow, Size, Stop } from '../runtime/desktopRuntime';

export type WindowState = Rectangle & { isMaximized: boolean };

export const DEFAULT_MAIN_WINDOW_STATE = { width: 1200, height: 800, isMaximized: false };

const MIN_WIDTH = 900;
const MIN_HEIGHT = 640;

/** Reads a stored window state and fits it into a display. Without a position, the window is centred. */
export function fitWindowState(state: unknown, workArea: Rectangle, defaults: Size): WindowState {
  const stored = isRecord(state) ? state : {};
  const read = (field: string) => roundStored(stored[field]);
  // The minimum is applied before fitBounds shrinks, so on a display 800 wide the window gets 800,
  // not 900.
  const bounds = {
    x: read('x'),
    y: read('y'),
    width: Math.max(read('width') ?? defaults.width, MIN_WIDTH),
    height: Math.max(read('height') ?? defaults.height, MIN_HEIGHT),
  };
  return { ...fitBounds(bounds, workArea), isMaximized: Boolean(stored.isMaximized) };
}

export function fitBounds({ x, y, ...size }: Size & Partial<Point>, area: Rectangle): Rectangle {
  const width = Math.min(size.width, area.width);
  const height = Math.min(size.height, area.height);
  return {
    x: fitInto(x, width, area.x, area.width),
    y: fitInto(y, height, area.y, area.height),
    width,
    height,
  };
}

/**
 * Expects a length of at most `room`, which fitBounds sees to. Otherwise the upper limit would lie
 * before `start`.
 */
function fitInto(place: number | undefined, length: number, start: number, room: number): number {
  const wanted = place ?? Math.round(start + (room - length) / 2);
  return Math.min(Math.max(wanted, start), start + room - length);
}

/** Saves a window's state once it has come to rest, and at once when it is to close. */
export function trackWindowState(
  window: ShellWindow,
  save: (window: ShellWindow) => void,
  clock: Clock,
  delay = 250,
) {
  let stopWaiting: Stop = () => {};
  const wait = () => {
    stopWaiting();
    stopWaiting = clock.after(delay, saveNow);
  };
  // Ending the wait first keeps a close from being followed by a second save for the same move.
  const saveNow = () => {
    stopWaiting();
    if (!window.isDestroyed()) save(window);
  };
  for (const event of ['move', 'resize', 'maximize', 'unmaximize'] as const) window.on(event, wait);
  window.on('close', saveNow);
  window.on('closed', () => stopWaiting());
}
