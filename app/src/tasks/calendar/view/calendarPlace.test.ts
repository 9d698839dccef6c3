/*
 * Checks which days the calendar shows after turning a page, selecting a day or going to today,
 * which month it names, and how many items fit in a cell.
 */
import { expect, it, test } from 'vitest';
import { dateOnlyFromDate } from '../../../utils/dateUtils';
import {
  type CalendarPlace,
  getTitleMonth,
  getVisibleDays,
  goToToday,
  selectDay,
  turnPage,
} from './calendarPlace';
import { getItemLimit } from './getItemLimit';

/**
 * Months count from 0, so 8 is September.
 */
const friday = new Date(2026, 8, 18);
const place = (fields: Partial<CalendarPlace>): CalendarPlace => ({
  view: 'week',
  month: friday,
  selected: friday,
  firstDay: friday,
  dayCount: 3,
  pulled: 0,
  ...fields,
});
const getFirstDay = (place: CalendarPlace) => dateOnlyFromDate(getVisibleDays(place)[0]?.date);

// The expected dates count only whole pages of `pulled`: 3 days leave the week of the 14th, 16
// days move it by two weeks, and -7 moves pages of three days back by 6. January 31 must lead to
// February, although that month has no such day.
it.each<[Partial<CalendarPlace>, string, string]>([
  [{ selected: new Date(2026, 8, 20) }, '2026-09-07', '2026-09-21'],
  [{ pulled: 3 }, '2026-09-07', '2026-09-21'],
  [{ pulled: 16 }, '2026-09-21', '2026-10-05'],
  [{ view: 'days', pulled: 1 }, '2026-09-15', '2026-09-21'],
  [{ view: 'days', pulled: -7 }, '2026-09-09', '2026-09-15'],
  [{ view: 'month', month: new Date(2026, 0, 31) }, '2025-12-01', '2026-01-26'],
])(
  'turns to the page before or after the visible days, wherever swipes have moved them: %j',
  (fields, before, after) => {
    expect(getFirstDay(turnPage(place(fields), -1))).toBe(before);
    expect(getFirstDay(turnPage(place(fields), 1))).toBe(after);
  },
);

// Pulled by 3, the week runs from the 17th to the 23rd and already contains the 21st.
it.each([
  ['keeps the week in place if it shows the selected day', 3, new Date(2026, 8, 21), '2026-09-17'],
  ['shows the week of a selected day that was not visible', 3, new Date(2026, 9, 28), '2026-10-26'],
])('%s', (_, pulled, day, first) => {
  expect(getFirstDay(selectDay(place({ pulled }), day))).toBe(first);
});

it('names a month of which at least one day is visible', () => {
  // The week from September 28 to October 4 still counts as September, and the next one has only
  // days of October.
  expect(getTitleMonth(place({ pulled: 14 })).getMonth()).toBe(8);
  expect(getTitleMonth(place({ pulled: 21 })).getMonth()).toBe(9);
  expect(getTitleMonth(goToToday(place({ pulled: 21 }))).getMonth()).toBe(8);
});

test.each([
  [{ width: 600, height: 700 }, false, 3],
  [{ width: 599, height: 700 }, false, 2],
  [{ width: 900, height: 300 }, false, 2],
  [{ width: 500, height: 300 }, true, 0],
  [{ width: 900, height: 5000 }, true, 5],
])('a cell lists as many items as fit: %j, widget %s', (size, isWidgetMode, limit) => {
  expect(getItemLimit(size, 5, isWidgetMode)).toBe(limit);
});
