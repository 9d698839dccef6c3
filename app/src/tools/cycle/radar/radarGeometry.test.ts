/*
 * Checks the ends and flags of arcs around the centre at 350, 183: a turn of 270 degrees needs the
 * large-arc flag, and one of 180 does not.
 */
import { expect, it } from 'vitest';
import { radarArcPath } from './radarGeometry';

it.each([
  ['the right half', -90, 90, 0, [350, 83, 350, 283]],
  ['three quarters', 0, 270, 1, [450, 183, 350, 83]],
])('draws %s clockwise', (_arc, start, end, isLarge, corners) => {
  const [, x, y, flags, toX, toY] =
    /^M(\S+) (\S+) A100 100 (0 \d 1) (\S+) (\S+)$/.exec(radarArcPath(100, start, end)) ?? [];
  expect(flags).toBe(`0 ${isLarge} 1`);
  [x, y, toX, toY].forEach((value, index) => {
    expect(Number(value)).toBeCloseTo(corners[index] ?? Number.NaN);
  });
});
