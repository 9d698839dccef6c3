import type { Display, Rectangle } from './desktopRuntime';

/** The display that shows most of the rectangle. If none shows it, the primary one, which is the first. */
export function findDisplay(
  displays: readonly Display[],
  rectangle: Rectangle,
): Display | undefined {
  let found = displays[0];
  let most = 0;
  for (const display of displays) {
    const area = getSharedArea(display.bounds, rectangle);
    if (area > most) {
      most = area;
      found = display;
    }
  }
  return found;
}

export const getSharedArea = (one: Rectangle, other: Rectangle): number =>
  getOverlap(one.x, one.width, other.x, other.width) *
  getOverlap(one.y, one.height, other.y, other.height);

function getOverlap(start: number, length: number, otherStart: number, otherLength: number) {
  const end = Math.min(start + length, otherStart + otherLength);
  return Math.max(0, end - Math.max(start, otherStart));
}
