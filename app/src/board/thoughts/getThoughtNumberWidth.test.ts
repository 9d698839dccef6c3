/*
 * Checks the minimum of 44 pixels, then growth by 14 per digit.
 */
import { expect, test } from 'vitest';
import { getThoughtNumberWidth } from './getThoughtNumberWidth';

test('the numbers of a long thread get more room', () => {
  expect([9, 10, '100'].map(getThoughtNumberWidth)).toEqual([44, 51, 65]);
});
