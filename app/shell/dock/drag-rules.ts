import type { EdgeDockSettlement, EdgeSide } from '../../src/bridge/edgeDock';
import { clamp } from '../../src/utils/clamp';
import type { Point, Rectangle } from '../runtime/desktopRuntime';
import type { DockState, EdgeDockDrag, IslandGeometry } from './dock-state';
import { centreAcross, centreOn, dropRailPosition, edgeBounds } from './edge-geometry';

/** How close to an edge the dock has to be dropped to stay there. */
const REACH = 48;
/** How much of each end of the top edge belongs to the side next to it. */
const TOP_ENDS = 96;
const DETACH = 36;
/** Half the width of the logo that the user drags. */
const HALF_LOGO = 24;

/**
 * The edge to which a dock goes that is dropped at this point. From the exact middle it goes to the
 * right.
 */
export function getDropSide(area: Rectangle, { x, y }: Point): EdgeSide {
  const isAtTop =
    y <= area.y + REACH && x > area.x + TOP_ENDS && x < area.x + area.width - TOP_ENDS;
  if (isAtTop) return 'top';
  return x < area.x + area.width / 2 ? 'left' : 'right';
}

/** Whether the point is so close to an edge that the receiver appears there. */
export function isNearEdge(area: Rectangle, point: Point): boolean {
  if (getDropSide(area, point) === 'top') return true;
  const right = area.x + area.width;
  const distance = Math.min(Math.abs(point.x - area.x), Math.abs(point.x - right));
  return distance <= REACH && point.y >= area.y && point.y <= area.y + area.height;
}

/** The frame of the receiver, which shows at an edge where the dock will lie. */
export function getReceiverFrame(
  area: Rectangle,
  side: EdgeSide,
  position: number,
  island: IslandGeometry,
): Rectangle {
  if (side === 'top') {
    const height = (island.inset || 28) + 24;
    return { ...centreAcross(area, island.width + 32), y: island.top, height };
  }
  const { rail } = edgeBounds(area, side, position);
  const x = side === 'left' ? area.x : area.x + area.width - 16;
  return { x, y: centreOn(rail, 168), width: 16, height: 168 };
}

/** The rail's position along its edge after the pointer has moved. */
export function getSlidePosition(
  { point, position }: EdgeDockDrag,
  area: Rectangle,
  { y }: Point,
): number {
  const { height } = edgeBounds(area).rail;
  return clamp(position + (y - point.y) / Math.max(1, area.height - height), 0, 1);
}

/** Whether the user has pulled the rail away from its edge. */
export function isPulledInward({ point }: EdgeDockDrag, side: EdgeSide, { x }: Point): boolean {
  return (side === 'left' ? x - point.x : point.x - x) > DETACH;
}

/** Widens the rail's window beyond the pointer, so that there is room for the logo below the pointer. */
export function widenToPointer(frame: Rectangle, { x }: Point): Rectangle {
  const left = Math.min(frame.x, x - HALF_LOGO);
  const right = Math.max(frame.x + frame.width, x + HALF_LOGO);
  return { ...frame, x: left, width: right - left };
}

export const moveWithPointer = ({ bounds, point }: EdgeDockDrag, { x, y }: Point): Rectangle => ({
  ...bounds,
  x: bounds.x + x - point.x,
  y: bounds.y + y - point.y,
});

export const getLogoFrame = ({ x, y }: Point): Rectangle => ({
  x: x - HALF_LOGO,
  y: y - HALF_LOGO,
  width: 2 * HALF_LOGO,
  height: 2 * HALF_LOGO,
});

/** Where the dock comes to rest after the user has dropped it, or another program has moved its window. */
export function getSnappedPlace(
  area: Rectangle,
  frame: Rectangle,
  dropPoint?: Point,
): Pick<DockState, 'side' | 'position'> {
  const side = getDropSide(area, dropPoint ?? { x: frame.x + frame.width / 2, y: frame.y });
  if (dropPoint && side !== 'top') return { side, position: dropRailPosition(area, dropPoint) };
  const room = area.height - frame.height;
  return { side, position: room > 0 ? clamp((frame.y - area.y) / room, 0, 1) : 0 };
}

/** The frame of the bar by which the user can drag the dock. */
export function getDragBar(
  { side, islandVisualWidth }: DockState,
  frame: Rectangle,
  toolbarHeight: number,
): Rectangle {
  if (side !== 'top') return frame;
  const width = islandVisualWidth ?? frame.width;
  return { x: frame.x + (frame.width - width) / 2, y: frame.y, width, height: toolbarHeight };
}

/**
 * Describes the settlement: how the dock moves to its frame after a drag. If the logo has no window
 * of its own, the dock's window is large enough for both.
 */
export function createSettlement(
  { side, sourceRelease, dragSettlementRevision }: DockState,
  from: Rectangle,
  to: Rectangle,
  target: Rectangle,
): EdgeDockSettlement {
  return {
    id: dragSettlementRevision + 1,
    surface: side === 'top' ? 'panel' : 'rail',
    from,
    to,
    target,
    viewport: sourceRelease ? target : encloseFrames(from, target),
    ...(sourceRelease && { sourceSurface: 'release', sourceViewport: sourceRelease }),
  };
}

function encloseFrames(one: Rectangle, other: Rectangle): Rectangle {
  const x = Math.floor(Math.min(one.x, other.x));
  const y = Math.floor(Math.min(one.y, other.y));
  const right = Math.max(one.x + one.width, other.x + other.width);
  const bottom = Math.max(one.y + one.height, other.y + other.height);
  return { x, y, width: Math.ceil(right - x), height: Math.ceil(bottom - y) };
}
