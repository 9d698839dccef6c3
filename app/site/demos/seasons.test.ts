/*
 * Checks the first and last day of each stretch of the cycle, and that day 29 gives the same as
 * day 1.
 */
import { expect, test } from 'vitest';
import { getAngle, getSeason } from './seasons';

test.each([
  [1, 'winter', 6.4],
  [5, 'winter', 57.6],
  [6, 'spring', 70.43],
  [12, 'spring', 147.57],
  [13, 'summer', 160.375],
  [16, 'summer', 198.625],
  [17, 'autumn', 211.46],
  [28, 'autumn', 353.54],
  [29, 'winter', 6.4],
])('day %i lies in %s, with its middle at %f degrees', (day, season, angle) => {
  expect(getSeason(day)).toBe(season);
  expect(getAngle(day)).toBeCloseTo(angle, 2);
});
