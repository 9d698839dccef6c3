import type { EdgeDockState } from '../../bridge/edgeDock';
import { clamp } from '../../utils/clamp';

export type FloatingPosition = { x: number; y: number };
/** Null, or missing coordinates, stand for the lower right corner. */
export type StoredPosition = { x?: unknown; y?: unknown } | null;
type WindowSize = { width: number; height: number };

const GAP = 16;
export const SMALLEST_WIDTH = 256;
const PANEL_WIDTH = 480;
/** The height of the desktop application's title bar, by which its window is moved. */
const TITLE_BAR = 48;

/**
 * Where a video first opens: in the upper left corner, but in the desktop's main window, which has its
 * controls there, in the lower right one.
 */
export function getDefaultFloatingPosition(
  width: number,
  windowSize: WindowSize,
  isDesktopWindow: boolean,
): FloatingPosition {
  return isDesktopWindow
    ? clampFloatingPosition(null, width, windowSize, true)
    : { x: GAP, y: GAP };
}

/**
 * Keeps a video of the format 16:9 inside the window. A missing coordinate becomes the largest possible
 * one.
 */
export function clampFloatingPosition(
  position: StoredPosition,
  width: number,
  windowSize: WindowSize,
  hasTitleBar: boolean,
): FloatingPosition {
  const top = hasTitleBar ? TITLE_BAR : 0;
  const right = Math.max(0, windowSize.width - width - GAP);
  const bottom = Math.max(top, windowSize.height - (width * 9) / 16 - GAP);
  return { x: hold(position?.x, 0, right), y: hold(position?.y, top, bottom) };
}

/** The width of a video whose lower right corner follows the pointer without leaving the window. */
export function getResizedWidth(
  pointer: FloatingPosition,
  { x, y }: FloatingPosition,
  windowSize: WindowSize,
): number {
  const room = Math.min(windowSize.width - x - GAP, ((windowSize.height - y - GAP) * 16) / 9);
  const reach = Math.min(pointer.x - x, ((pointer.y - y) * 16) / 9);
  return Math.max(SMALLEST_WIDTH, Math.min(reach, room));
}

type IslandState = Pick<
  EdgeDockState,
  'islandInset' | 'islandSurfaceHeight' | 'islandViewportOffsetY' | 'railMode' | 'toolbarHeight'
>;

/** The place of a player below the dock's island: centred, and as far down as the island reaches now. */
export function getIslandPlace(
  { islandInset, islandSurfaceHeight, islandViewportOffsetY, railMode, toolbarHeight }: IslandState,
  windowSize: WindowSize,
  preferredWidth: number,
) {
  const restingHeight = islandInset ? islandInset + 4 : 28;
  const height = islandSurfaceHeight ?? (railMode === 'expanded' ? toolbarHeight : restingHeight);
  const room = Math.min(PANEL_WIDTH, windowSize.width);
  const width = Math.min(preferredWidth, room - 24);
  const roomBelow = windowSize.height - Math.max(height, toolbarHeight) - 24;
  return {
    style: {
      width,
      left: (windowSize.width - width) / 2,
      top: height + 12 + islandViewportOffsetY,
    },
    maximumVideoWidth: Math.max(1, Math.floor(Math.min(room - 32, (roomBelow * 16) / 9))),
  };
}

/** Whether the window became so small that the user could no longer grasp the player. */
export function isOutOfReach(position: StoredPosition, { width, height }: WindowSize): boolean {
  return Number(position?.x) > width - 20 || Number(position?.y) > height - 20;
}

function hold(value: unknown, least: number, most: number): number {
  return Number.isFinite(value) ? clamp(value as number, least, most) : most;
}
