import type { EdgeDockSettlement, EdgeSide } from '../../src/bridge/edgeDock';
import { clamp } from '../../src/utils/clamp';
import type { Point, Rectangle } from '../runtime/desktopRuntime';
import type { DockState, EdgeDockDrag, IslandGeometry } from './dock-state';
import { centreAcross, centreOn, dropRailPosition, edgeBounds } from './edge-geometry';

/** How close to an edge something has to come, so that it stays there. */
const REACH = 48;
/** The top takes nothing near its ends, where the sides begin. */
const TOP_ENDS = 96;
const DETACH = 36;
/** The released logo is twice as wide. */
const HALF_LOGO = 24;

/** Whoever is at the exact middle goes right. */
export function getDropSide(area: Rectangle, { x, y }: Point): EdgeSide {
  const isAtTop =
    y <= area.y + REACH && x > area.x + TOP_ENDS && x < area.x + area.width - TOP_ENDS;
  if (isAtTop) return 'top';
  return x < area.x + area.width / 2 ? 'left' : 'right';
}

/** Whether the dock would dock there, so that the edge shows it. */
export function isNearEdge(area: Rectangle, point: Point): boolean {
  if (getDropSide(area, point) === 'top') return true;
  const right = area.x + area.width;
  const distance = Math.min(Math.abs(point.x - area.x), Math.abs(point.x - right));
  return distance <= REACH && point.y >= area.y && point.y <= area.y + area.height;
}

/** What previews the dock at an edge, where the dock will lie. */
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

/** Where the rail is along its edge once the pointer has taken it there. */
export function getSlidePosition(
  { point, position }: EdgeDockDrag,
  area: Rectangle,
  { y }: Point,
): number {
  const { height } = edgeBounds(area).rail;
  return clamp(position + (y - point.y) / Math.max(1, area.height - height), 0, 1);
}

/** Whether the user has pulled the rail off its edge. */
export function isPulledInward({ point }: EdgeDockDrag, side: EdgeSide, { x }: Point): boolean {
  return (side === 'left' ? x - point.x : point.x - x) > DETACH;
}

/** From its edge to beyond the pointer, so that the logo below the pointer lies in it. */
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

/** Where a window comes to rest that was let go, or moved by something else than the dock. */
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

/** The bar by which the dock can be dragged, in its window. */
export function getDragBar(
  { side, islandVisualWidth }: DockState,
  frame: Rectangle,
  toolbarHeight: number,
): Rectangle {
  if (side !== 'top') return frame;
  const width = islandVisualWidth ?? frame.width;
  return { x: frame.x + (frame.width - width) / 2, y: frame.y, width, height: toolbarHeight };
}

/** How the dock comes to rest at its frame. Without a window for the logo, its own holds both. */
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
