import type { Display, Rectangle } from './desktopRuntime';

/** The display that shows most of it, or else the primary one, which is the first. */
export function findDisplay(
  displays: readonly Display[],
  rectangle: Rectangle,
): Display | undefined {
  let found = displays[0];
  let most = 0;
  for (const display of displays) {
    const area =
      getOverlap(rectangle.x, rectangle.width, display.bounds.x, display.bounds.width) *
      getOverlap(rectangle.y, rectangle.height, display.bounds.y, display.bounds.height);
    if (area > most) {
      most = area;
      found = display;
    }
  }
  return found;
}

function getOverlap(start: number, length: number, otherStart: number, otherLength: number) {
  const end = Math.min(start + length, otherStart + otherLength);
  return Math.max(0, end - Math.max(start, otherStart));
}
