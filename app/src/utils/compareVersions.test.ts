/*
 * Checks that the first differing numeric part decides, while missing, non-numeric and fourth
 * parts never count.
 */
import { expect, test } from 'vitest';
import { compareVersions } from './compareVersions';

test.each([
  ['1.10.0', '1.9.4', 1],
  ['1.9.4', '2.0.0', -1],
  ['1.9.4', '1.9.4', 0],
  ['1.9', '1.9.4', 0],
  ['1.9.4.2', '1.9.4.1', 0],
  ['2.0.0', 'unknown', 0],
])('%s against %s', (left, right, order) => {
  expect(compareVersions(left, right)).toBe(order);
});
