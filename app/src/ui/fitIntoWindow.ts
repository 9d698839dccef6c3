/** The distance of floating elements from the window's edge and from the element that opened them. */
export const FLOATING_GAP = 8;

/** Moves the start of an element on one axis, so that it stays inside a window of `room` pixels. */
export function fitIntoWindow(start: number, size: number, room: number): number {
  return Math.max(FLOATING_GAP, Math.min(start, room - size - FLOATING_GAP));
}
