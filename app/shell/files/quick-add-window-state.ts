/*
 * Remembers where the quick-add window was, in memory and in one JSON file. Every rectangle that
 * is read, captured or saved goes through `sanitizeQuickAddWindowBounds`, so a place on a display
 * that is gone moves to the nearest present one. Capturing fills only the memory, and saving
 * without an argument writes what the memory holds. For the last place to reach the file, a
 * capture has to happen while the window still exists.
 */
import { isRecord } from '../../src/utils/isRecord';
import type { Display, Point, Rectangle, ShellWindow } from '../runtime/desktopRuntime';
import { safeReadJson, safeWriteJson } from './json-files';
import { clamp, roundStored } from './stored-numbers';

const QUICK_ADD_WINDOW_WIDTH = 700;
const QUICK_ADD_MIN_HEIGHT = 82;
const QUICK_ADD_MAX_HEIGHT = 360;
const QUICK_ADD_TOP_OFFSET = 72;

type QuickAddDeps = {
  file: string;
  listDisplays: () => readonly Display[];
  getWindow: () => ShellWindow | null;
};

/** Where the user last had the quick-add window. */
export function createQuickAddWindowState({ file, listDisplays, getWindow }: QuickAddDeps) {
  // Set by a capture or a save, but not by reading the file.
  let quickAddWindowBounds: Rectangle | null = null;

  function readQuickAddWindowState(): Rectangle | null {
    const stored = safeReadJson(file, null);
    return isRecord(stored) ? sanitizeQuickAddWindowBounds(stored, listDisplays()) : null;
  }

  /** What was last remembered where there is no window. */
  function captureQuickAddWindowBounds(): Rectangle | null {
    const window = getWindow();
    if (window && !window.isDestroyed()) {
      quickAddWindowBounds = sanitizeQuickAddWindowBounds(window.getBounds(), listDisplays());
    }
    return quickAddWindowBounds;
  }

  /** Answers whether it was written: a window that was never open leaves the file as it is. */
  function saveQuickAddWindowState(bounds: unknown = quickAddWindowBounds): boolean {
    if (!isRecord(bounds)) return false;
    quickAddWindowBounds = sanitizeQuickAddWindowBounds(bounds, listDisplays());
    return safeWriteJson(file, quickAddWindowBounds);
  }

  return { readQuickAddWindowState, captureQuickAddWindowBounds, saveQuickAddWindowState };
}

/** Lies within the display that is nearest: in its middle near the top unless told otherwise. */
export function sanitizeQuickAddWindowBounds(
  bounds: { [Side in keyof Rectangle]?: unknown },
  displays: readonly Display[],
  fallbackHeight = QUICK_ADD_MIN_HEIGHT,
): Rectangle {
  const width = QUICK_ADD_WINDOW_WIDTH;
  // A stored height of 500 becomes 360, and 40 becomes 82. The fallback is clamped as well.
  const height = clamp(
    roundStored(bounds.height) ?? fallbackHeight,
    QUICK_ADD_MIN_HEIGHT,
    QUICK_ADD_MAX_HEIGHT,
  );
  const x = roundStored(bounds.x);
  const y = roundStored(bounds.y);
  // The zeros serve only the search for a display; `x` and `y` stay undefined, so the defaults
  // below still apply.
  const place = { x: x ?? 0, y: y ?? 0 };
  const area = getNearestDisplay(displays, place)?.workArea ?? { ...place, width, height };
  return {
    x: fitInto(x ?? Math.round(area.x + (area.width - width) / 2), area.x, area.width - width),
    y: fitInto(y ?? area.y + QUICK_ADD_TOP_OFFSET, area.y, area.height - height),
    width,
    height,
  };
}

function getNearestDisplay(displays: readonly Display[], { x, y }: Point): Display | undefined {
  // The distance from the point to the closest spot of a display, 0 for a point inside it.
  const measure = ({ bounds }: Display) =>
    Math.hypot(
      x - clamp(x, bounds.x, bounds.x + bounds.width),
      y - clamp(y, bounds.y, bounds.y + bounds.height),
    );
  return [...displays].sort((one, other) => measure(one) - measure(other))[0];
}

/**
 * Where the window is larger than the area, `room` is negative and the window starts at the area's
 * edge.
 */
const fitInto = (value: number, start: number, room: number) =>
  clamp(value, start, start + Math.max(0, room));
