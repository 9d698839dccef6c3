/*
 * Checks the label widths for numbers of one, two and three digits.
 */
import { expect, test } from 'vitest';
import { getTagLabelWidth } from './getTagLabelWidth';

test('the numbers of a long thread get more room', () => {
  expect([9, 10, '100'].map(getTagLabelWidth)).toEqual([44, 51, 65]);
});
