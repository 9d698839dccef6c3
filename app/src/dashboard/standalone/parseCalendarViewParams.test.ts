/*
 * Checks that a day count is kept only as a whole number from 1 to 7 with the `days` view, and
 * that unknown views give undefined.
 */
import { expect, test } from 'vitest';
import { parseCalendarViewParams } from './parseCalendarViewParams';

test.each([
  ['?view=days&days=3', 'days', 3],
  ['?view=week&days=3', 'week', undefined],
  ['?view=days&days=8', 'days', undefined],
  ['?view=days&days=2.5', 'days', undefined],
  ['?view=days', 'days', undefined],
  ['?view=year&days=3', undefined, undefined],
  ['?days=3', undefined, undefined],
])('%s', (query, initialView, initialDayCount) => {
  expect(parseCalendarViewParams(query)).toEqual({ initialView, initialDayCount });
});
