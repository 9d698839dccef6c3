import { EDGE_RAIL_HEIGHT, type EdgeModule, type EdgeRectangle } from '../../src/bridge/edgeDock';
import { clamp } from '../../src/utils/clamp';
import type { Point, Rectangle } from '../runtime/desktopRuntime';
import type { DockState } from './dock-state';
import { getIconY } from './edge-geometry';

/**
 * Whether the pointer is close to the dock's handle, or to the resting island. Asks for the work area
 * last, since the system takes its time to answer and this is looked up many times a second.
 */
export function isNearDock(
  { side, railMode }: Pick<DockState, 'side' | 'railMode'>,
  getArea: () => Rectangle,
  contact: Rectangle,
  { x, y }: Point,
): boolean {
  if (side === 'top') {
    return (
      isBetween(x, contact.x - 24, contact.x + contact.width + 24) &&
      isBetween(y - getArea().y, 0, contact.height + 32)
    );
  }
  if (!isBetween(y, contact.y - 24, contact.y + contact.height + 24)) return false;
  const area = getArea();
  const distance = side === 'left' ? x - area.x : area.x + area.width - x;
  // A grown handle needs more distance to shrink again, or it would flicker at the border.
  return isBetween(distance, 0, railMode === 'near' ? 64 : 48);
}

/** Whether the dock stays open after the pointer has left. A mere preview closes. */
export const isHeldOpen = ({
  pinned,
  timerAlert,
  active,
  hoverOnly,
  hasKeyboard,
  isWriting,
}: DockState): boolean =>
  hasKeyboard || isWriting || (active ? pinned && !hoverOnly : pinned || timerAlert);

export const hasFloatingVideo = ({ floatingMedia }: DockState): boolean =>
  Object.keys(floatingMedia).some((id) => id.split(':')[0] === 'video');

/** Adds, moves or removes a floating player. Null if the id is not that of a player. */
export function changeFloatingMedia(
  floatingMedia: DockState['floatingMedia'],
  id: unknown,
  bounds: unknown,
): DockState['floatingMedia'] | null {
  if (typeof id !== 'string' || !/^(video|music)(:[\w-]{1,80})?$/.test(id)) return null;
  const { [id]: _old, ...others } = floatingMedia;
  return isShownFrame(bounds) ? { ...others, [id]: bounds } : others;
}

/** The height at which the panel points to the rail, measured from the rail's top. */
export const getAnchorY = (module: EdgeModule, anchorY: unknown): number =>
  Number.isFinite(anchorY) ? clamp(anchorY as number, 24, EDGE_RAIL_HEIGHT - 24) : getIconY(module);

function isShownFrame(bounds: unknown): bounds is EdgeRectangle {
  const { x, y, width, height } = Object(bounds);
  return [x, y, width, height].every(Number.isFinite) && width > 0 && height > 0;
}

const isBetween = (value: number, least: number, most: number) => value >= least && value <= most;
