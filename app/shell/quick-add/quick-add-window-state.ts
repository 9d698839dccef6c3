/*
 * Decides where the quick-add window opens and keeps that place in memory and in a file. A place
 * comes from memory, then the file, then a default on a suitable display, and passes through one
 * function that fits it into a work area. The fitting is repeated at each use, because displays
 * may have changed since the place was stored.
 */
import { clamp } from '../../src/utils/clamp';
import { isRecord } from '../../src/utils/isRecord';
import { safeReadJson, safeWriteJson } from '../files/json-files';
import { roundStored } from '../files/round-stored';
import type { Display, Displays, Point, Rectangle, ShellWindow } from '../runtime/desktopRuntime';
import { findDisplay } from '../runtime/findDisplay';

const QUICK_ADD_WINDOW_WIDTH = 700;
const QUICK_ADD_MIN_HEIGHT = 82;
const QUICK_ADD_MAX_HEIGHT = 360;
const QUICK_ADD_TOP_OFFSET = 72;

type QuickAddDeps = {
  file: string;
  displays: Pick<Displays, 'list' | 'pointer'>;
  getWindow: () => ShellWindow | null;
  getMainWindow: () => ShellWindow | null;
};

/** Remembers where the user last had the quick-add window. */
export function createQuickAddWindowState({
  file,
  displays,
  getWindow,
  getMainWindow,
}: QuickAddDeps) {
  // Stays null until a place was asked for, captured or saved. After that, the file is no longer
  // read.
  let quickAddWindowBounds: Rectangle | null = null;

  function readQuickAddWindowState(): Rectangle | null {
    const stored = safeReadJson(file, null);
    return isRecord(stored) ? sanitizeQuickAddWindowBounds(stored, displays.list()) : null;
  }

  /** Where the window was last, or else near the top of the display that shows the main window. */
  function getQuickAddWindowBounds(height?: number): Rectangle {
    // Only the position is taken over. The height comes from the caller, and without one it falls
    // back to the minimum of 82.
    const { x, y } = quickAddWindowBounds ?? readQuickAddWindowState() ?? getFirstPlace();
    quickAddWindowBounds = sanitizeQuickAddWindowBounds({ x, y, height }, displays.list());
    return quickAddWindowBounds;
  }

  function getFirstPlace(): Partial<Point> {
    const area = getQuickAddReferenceDisplay()?.workArea;
    return area ? { x: centre(area), y: area.y + QUICK_ADD_TOP_OFFSET } : {};
  }

  function getQuickAddReferenceDisplay(): Display | undefined {
    const main = getMainWindow();
    return main && !main.isDestroyed()
      ? findDisplay(displays.list(), main.getBounds())
      : getNearestDisplay(displays.list(), displays.pointer());
  }

  /** Remembers the window's place. Without a window, answers the place that was remembered last. */
  function captureQuickAddWindowBounds(): Rectangle | null {
    const window = getWindow();
    if (window && !window.isDestroyed()) {
      quickAddWindowBounds = sanitizeQuickAddWindowBounds(window.getBounds(), displays.list());
    }
    return quickAddWindowBounds;
  }

  /** Answers whether the place was saved. If the window was never open, the file stays as it is. */
  function saveQuickAddWindowState(bounds: unknown = quickAddWindowBounds): boolean {
    // The default stands in for undefined only. A null passed on from a capture without any place
    // ends here, and nothing is written.
    if (!isRecord(bounds)) return false;
    quickAddWindowBounds = sanitizeQuickAddWindowBounds(bounds, displays.list());
    return safeWriteJson(file, quickAddWindowBounds);
  }

  return { getQuickAddWindowBounds, captureQuickAddWindowBounds, saveQuickAddWindowState };
}

/** Moves the window into the nearest display. Without a position, it is centred near the top. */
export function sanitizeQuickAddWindowBounds(
  bounds: { [Side in keyof Rectangle]?: unknown },
  displays: readonly Display[],
  fallbackHeight = QUICK_ADD_MIN_HEIGHT,
): Rectangle {
  const width = QUICK_ADD_WINDOW_WIDTH;
  const height = clamp(
    roundStored(bounds.height) ?? fallbackHeight,
    QUICK_ADD_MIN_HEIGHT,
    QUICK_ADD_MAX_HEIGHT,
  );
  const x = roundStored(bounds.x);
  const y = roundStored(bounds.y);
  // A missing coordinate counts as 0 just for choosing the display; below, it is replaced by the
  // centred or top position.
  const place = { x: x ?? 0, y: y ?? 0 };
  // With no display at all, the area is as large as the window itself, so there is no room to move
  // and a given position is kept.
  const area = getNearestDisplay(displays, place)?.workArea ?? { ...place, width, height };
  return {
    x: fitInto(x ?? centre(area), area.x, area.width - width),
    y: fitInto(y ?? area.y + QUICK_ADD_TOP_OFFSET, area.y, area.height - height),
    width,
    height,
  };
}

/**
 * Measures from the point to the closest edge of each display, which gives 0 inside it. The point
 * (-5000, 2000) is 4000 left of a display that starts at -1000, so that one wins over a display
 * starting at 0.
 */
function getNearestDisplay(displays: readonly Display[], { x, y }: Point): Display | undefined {
  const measure = ({ bounds }: Display) =>
    Math.hypot(
      x - clamp(x, bounds.x, bounds.x + bounds.width),
      y - clamp(y, bounds.y, bounds.y + bounds.height),
    );
  // Sorts a copy, as the list belongs to the caller. On a tie, such as a point on a shared edge,
  // the display listed first wins.
  return [...displays].sort((one, other) => measure(one) - measure(other))[0];
}

const centre = ({ x, width }: Rectangle) => Math.round(x + (width - QUICK_ADD_WINDOW_WIDTH) / 2);

/**
 * If the window is larger than the area, `room` is negative and counts as 0, so the window starts
 * at the area's left or top edge and extends past the other side.
 */
const fitInto = (value: number, start: number, room: number) =>
  clamp(value, start, start + Math.max(0, room));
