import { clamp } from '../../src/utils/clamp';
import type { Size } from '../runtime/desktopRuntime';

/** `velocity` is measured in points a second. */
export type IslandSpring = { size: Size; velocity: Size };

const STIFFNESS = 500;
/** The width comes to rest without passing its target; the height swings a little beyond. */
const DAMPING: Size = { width: 45, height: 32 };
const REBOUND = 6;
/** The spring moves in steps of this length. Longer ones would make it swing ever further. */
const STEP_MS = 4;

export function moveSpring(
  { size, velocity }: IslandSpring,
  target: Size,
  elapsed: number,
): IslandSpring {
  const width = moveAxis('width');
  const height = moveAxis('height');
  return {
    size: { width: width.length, height: height.length },
    velocity: { width: width.speed, height: height.speed },
  };

  function moveAxis(axis: keyof Size) {
    let length = size[axis];
    let speed = velocity[axis];
    for (let left = elapsed; left > 0; left -= STEP_MS) {
      const seconds = Math.min(left, STEP_MS) / 1000;
      speed += (STIFFNESS * (target[axis] - length) - DAMPING[axis] * speed) * seconds;
      length += speed * seconds;
    }
    return { length, speed };
  }
}

export const isSpringAtRest = ({ size, velocity }: IslandSpring, target: Size): boolean =>
  (['width', 'height'] as const).every(
    (axis) => Math.abs(size[axis] - target[axis]) < 0.25 && Math.abs(velocity[axis]) < 3,
  );

/**
 * The size at which the island is drawn: whole points, within the window, and at least as high as
 * the status band.
 */
export function getDrawnSize(
  { size }: IslandSpring,
  { start, target, viewport, least }: { start: Size; target: Size; viewport: Size; least: number },
): Size {
  const low = Math.min(start.height, target.height) - REBOUND;
  const high = Math.max(start.height, target.height) + REBOUND;
  return {
    width: Math.round(clamp(size.width, 1, viewport.width)),
    height: Math.round(clamp(size.height, Math.max(least, low), Math.min(viewport.height, high))),
  };
}
