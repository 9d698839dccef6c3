/*
 * Checks which unit and number describe an elapsed time, mostly close to the values where the
 * choice changes: one hour, 24 hours, 30 days and 330 days.
 */
import { expect, test } from 'vitest';
import { parseStoredDate } from '../../utils/dateUtils';
import { type ElapsedMode, getElapsedLabel } from './getElapsedLabel';

const at = (...values: string[]) =>
  values.map((value) => ({ value, date: parseStoredDate(value) }));

// Hours are rounded down to tenths, so 23:59 gives 23.9 and not 24, and they win even over
// 'months'. A single value without a time is enough to count in days. Months are rounded to the
// nearest: 45 / 30 = 1.5 becomes 2.
test.each<[string[], number, ElapsedMode, string, number?]>([
  [['2026-09-18T09:00', '2026-09-18T09:59'], 0, 'auto', 'referenceElapsedLessHour'],
  [['2026-09-18T10:30', '2026-09-18T09:00'], 0, 'auto', 'referenceElapsedHours', 1.5],
  [['2026-09-18T20:00', '2026-09-19T19:59'], 1, 'months', 'referenceElapsedHours', 23.9],
  [['2026-09-18T20:00', '2026-09-19T20:00'], 1, 'auto', 'referenceElapsedDays', 1],
  [['2026-09-18', '2026-09-18T20:00'], 0, 'auto', 'referenceElapsedDays', 0],
  [['2026/9/18', '2026/9/18'], 0, 'auto', 'referenceElapsedDays', 0],
  [['2026-01-01', '2026-01-30'], 29, 'auto', 'referenceElapsedDays', 29],
  [['2026-01-01', '2026-02-15'], 45, 'auto', 'referenceApproxMonths', 2],
  [['2026-01-01', '2026-01-04'], 3, 'months', 'referenceApproxMonths', 1],
  [['2026-01-01', '2026-11-26'], 329, 'auto', 'referenceApproxMonths', 11],
  [['2026-01-01', '2026-11-27'], 330, 'auto', 'referenceApproxYears', 1],
  [['2025-01-01', '2026-02-05'], 400, 'months', 'referenceApproxMonths', 13],
  [['2025-01-01', '2026-02-05'], 400, 'days', 'referenceElapsedDays', 400],
])('%j, %i days apart, as %s', (values, days, mode, key, count) => {
  // `toEqual` treats an undefined `count` like a missing one, as in the row for less than an hour.
  expect(getElapsedLabel(at(...values), days, mode)).toEqual({ key, count });
});
