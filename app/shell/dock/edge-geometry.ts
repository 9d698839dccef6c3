import {
  EDGE_MODULES,
  EDGE_RAIL_HEIGHT,
  type EdgeModule,
  type EdgeSide,
} from '../../src/bridge/edgeDock';
import { clamp } from '../../src/utils/clamp';
import type { Point, Rectangle } from '../runtime/desktopRuntime';
import type { DockState, IslandGeometry } from './dock-state';

export const RAIL_WIDTH = 64;

/** The least distance between the panel and the edges of the display. */
const MARGIN = 8;
const RAIL_GAP = 12;

/**
 * The height of the island without its toolbar: the band at the notch, where the timer needs some
 * more room, and the line of the focus task.
 */
export function islandStatusHeight(inset: number, timerVisible = false, focusTask = false): number {
  const band = inset > 0 ? inset + (timerVisible ? 6 : 0) : 28;
  return band + (focusTask ? 32 : 0);
}

export const islandToolbarHeight = (inset: number, timerVisible = false, focusTask = false) =>
  islandStatusHeight(inset, timerVisible, focusTask) + 40;

/**
 * The frames of the expanded rail and the panel. At the top, they are the island's toolbar and the
 * module below it.
 */
export function edgeBounds(
  area: Rectangle,
  side: EdgeSide = 'right',
  position = 0.5,
  island: Partial<IslandGeometry> = {},
): { rail: Rectangle; panel: Rectangle } {
  if (side === 'top') return getTopBounds(area, island);

  const railHeight = Math.min(EDGE_RAIL_HEIGHT, area.height);
  const rail = {
    x: side === 'left' ? area.x : area.x + area.width - RAIL_WIDTH,
    y: area.y + Math.round((area.height - railHeight) * clamp(position, 0, 1)),
    width: RAIL_WIDTH,
    height: railHeight,
  };
  const width = Math.min(600, area.width - RAIL_WIDTH - RAIL_GAP);
  const height = Math.min(680, area.height - 2 * MARGIN);
  const panel = {
    x: side === 'left' ? rail.x + RAIL_WIDTH : rail.x - width,
    y: clamp(
      rail.y + (railHeight - height) / 2,
      area.y + MARGIN,
      area.y + area.height - height - MARGIN,
    ),
    width,
    height,
  };
  return { rail, panel };
}

function getTopBounds(area: Rectangle, island: Partial<IslandGeometry>) {
  const { active, inset = 0, timerVisible, focusTask, top = area.y } = island;
  const panelWidth = Math.min(480, area.width);
  const height = islandToolbarHeight(inset, timerVisible, focusTask);
  const bottom = area.y + area.height;
  return {
    rail: {
      ...centreAcross(area, active ? panelWidth : Math.min(320, area.width)),
      y: top,
      height,
    },
    panel: {
      ...centreAcross(area, panelWidth),
      y: top + height,
      height: clamp(bottom - top - height - MARGIN, 1, 520),
    },
  };
}

/** The rail's position along its edge at which its middle is as high as the point. */
export function dropRailPosition(area: Rectangle, point: Point): number {
  const height = Math.min(EDGE_RAIL_HEIGHT, area.height);
  return clamp((point.y - area.y - height / 2) / Math.max(1, area.height - height), 0, 1);
}

/** The frame of the rail's window in its current mode. Whatever its size, it touches the edge. */
export function getRailFrame(
  { side, railMode, locating }: Pick<DockState, 'side' | 'railMode' | 'locating'>,
  rail: Rectangle,
): Rectangle {
  if (railMode === 'expanded') return rail;
  const handle = railMode === 'near' ? { width: 10, height: 168 } : { width: 6, height: 160 };
  const width = locating ? 24 : handle.width;
  const height = Math.min(handle.height, rail.height);
  return {
    x: side === 'left' ? rail.x : rail.x + rail.width - width,
    y: centreOn(rail, height),
    width,
    height,
  };
}

/** Left edge and width of something that is centred between left and right. */
export const centreAcross = ({ x, width }: Rectangle, innerWidth: number) => ({
  x: x + Math.round((width - innerWidth) / 2),
  width: innerWidth,
});

/** Top edge of something that is centred between top and bottom. */
export const centreOn = ({ y, height }: Rectangle, innerHeight: number): number =>
  y + Math.round((height - innerHeight) / 2);

export const isSameFrame = (one: Rectangle | undefined, other: Rectangle | undefined): boolean =>
  one?.x === other?.x &&
  one?.y === other?.y &&
  one?.width === other?.width &&
  one?.height === other?.height;

/** Points on the left and top edges are inside, those on the right and bottom edges are not. */
export const contains = ({ x, y, width, height }: Rectangle, point: Point): boolean =>
  point.x >= x && point.x < x + width && point.y >= y && point.y < y + height;

/** The runtime places windows only at whole points. */
export const roundFrame = ({ x, y, width, height }: Rectangle): Rectangle => ({
  x: Math.round(x),
  y: Math.round(y),
  width: Math.round(width),
  height: Math.round(height),
});

/** Centre of a module's icon, from the top of the expanded rail. */
export const getIconY = (module: EdgeModule = EDGE_MODULES[0]): number =>
  79 + 51 * EDGE_MODULES.indexOf(module);
