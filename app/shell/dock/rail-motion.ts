/*
 * Works out one step of the rail's animation from the elapsed time alone, so a late or skipped
 * step does no harm.
 */
import type { Rectangle } from '../runtime/desktopRuntime';

const EXPAND_MS = 180;
const COLLAPSE_MS = 140;

type RailPlace = { frame: Rectangle; progress: number };

/** The rail during its animation, which is fast at first and slows down at the end. */
export function moveRail(
  start: RailPlace,
  target: Rectangle,
  isExpanding: boolean,
  elapsed: number,
): RailPlace & { isDone: boolean } {
  const fraction = Math.min(1, elapsed / (isExpanding ? EXPAND_MS : COLLAPSE_MS));
  // Halfway through, at 90 of 180 ms, this gives 1 - 0.5 ** 3 = 0.875. At a fraction of 1 it is
  // exactly 1, so the last frame is the rounded target.
  const eased = 1 - (1 - fraction) ** 3;
  const between = (from: number, to: number) => from + (to - from) * eased;
  const move = (side: keyof Rectangle) => Math.round(between(start.frame[side], target[side]));
  return {
    frame: { x: move('x'), y: move('y'), width: move('width'), height: move('height') },
    progress: between(start.progress, isExpanding ? 1 : 0),
    isDone: fraction === 1,
  };
}
