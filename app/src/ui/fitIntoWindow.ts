/** What floats over the page keeps this distance from the window's edge and from its origin. */
export const FLOATING_GAP = 8;

/** Where something must start on one axis so that it stays inside a window of `room` pixels. */
export function fitIntoWindow(start: number, size: number, room: number): number {
  return Math.max(FLOATING_GAP, Math.min(start, room - size - FLOATING_GAP));
}
