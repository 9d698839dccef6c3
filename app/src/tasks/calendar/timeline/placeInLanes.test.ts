/*
 * Checks how timed items share the width of a day, and how a height in the timetable becomes a
 * minute.
 */
import { expect, test } from 'vitest';
import { getTimeOfDay } from '../calendarItems';
import { getSlotAt } from './hourScale';
import { placeInLanes } from './placeInLanes';

// Each result is `lane/columns`. In the second case the first block ends at minute 572, so the
// item at 580 reuses lane 0. The block at 550 lasts until 582, so the group goes on and keeps two
// columns.
test.each<[string, string[], string[]]>([
  ['items that are an hour apart have the whole width', ['09:00', '10:00'], ['0/1', '0/1']],
  ['a lane is free again after half an hour', ['09:00', '09:10', '09:40'], ['0/2', '1/2', '0/2']],
  ['items that are 32 minutes apart have the whole width', ['09:00', '09:32'], ['0/1', '0/1']],
  ['items that are 31 minutes apart share it', ['09:00', '09:31'], ['0/2', '1/2']],
  [
    'three items at the same time share the width',
    ['09:00', '09:00', '09:00'],
    ['0/3', '1/3', '2/3'],
  ],
  ['an item of a whole day is left out', ['', '09:00'], ['0/1']],
])('%s', (_rule, times, lanes) => {
  const items = times.map((time, id) => ({
    id,
    text: '',
    dueDate: `2026-09-18${time && `T${time}`}`,
    type: 'task' as const,
    status: 'active' as const,
  }));
  // The list is reversed, since it may have any order.
  const placed = placeInLanes(items.toReversed(), getTimeOfDay);
  expect(placed.map(({ lane, columns }) => `${lane}/${columns}`)).toEqual(lanes);
});

// The last two heights lie outside the day: -5 is raised to 0, and 1560 would give 1470 but is
// held at the last quarter, 1425.
test.each([
  [100, 90],
  [-5, 0],
  [1560, 23 * 60 + 45],
])('at %i px in the timetable lies minute %i', (y, minute) => {
  expect(getSlotAt(y)).toBe(minute);
});
