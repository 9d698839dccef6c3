/*
 * Runs small hand-made task lists through the day index and checks what ends up on each day, in
 * which order and with which mark. Further tests read times of day and build month grids. The
 * expected time for a UTC date holds only where local time is two hours ahead of UTC in September.
 */
import { expect, it } from 'vitest';
import type { Task } from '../../records/task/task';
import {
  getDayMark,
  getTimeOfDay,
  inCalendarOrder,
  indexCalendarDays,
  listDayItems,
} from './calendarItems';
import { getMonthGrid } from './monthGrid';

/**
 * Tasks get the same id and text unless a test sets them, so finished ones easily count as copies
 * of each other.
 */
const task = (fields: Partial<Task>): Task => ({ id: 1, text: 'Water the plants', ...fields });
const dueDate = '2026-09-21';

it('shows tasks and sub-tasks on their own due dates', () => {
  const days = indexCalendarDays(
    [
      task({ id: 1, subtasks: [task({ id: 2, text: 'Fill the can', dueDate })] }),
      task({ id: 3, dueDate: '2026-09-22T07:30:00.000Z', done: true, liked: true }),
      task({ id: 4, dueDate: 'soon' }),
    ],
    [task({ id: 5, dueDate, subtasks: [task({ id: 6, dueDate })] })],
  );

  expect(days.get(dueDate)).toMatchObject([
    { id: 2, type: 'subtask', parentId: 1, parentText: 'Water the plants' },
    { id: 5, type: 'task', status: 'archived' },
    { id: 6, type: 'subtask', parentArchived: true },
  ]);
  expect([...days.keys()]).toEqual([dueDate, '2026-09-22']);
  // A closed task does not hide an open step: on the first day step 2 is still open, so
  // `openSubtask` wins over the archived task 5.
  expect([...days.values()].map(getDayMark)).toEqual(['openSubtask', 'liked']);
});

it('shows a finished task and its copy only once, but every open task', () => {
  const completedAt = '2026-09-21T10:00:00.000Z';
  const finished = task({ dueDate, completedAt, done: true, text: ' Water  the plants' });
  const copy = { ...finished, id: 2, text: 'Water the plants', subtasks: [task({ dueDate })] };
  const open = [task({ dueDate }), task({ id: 7, dueDate })];

  const ids = (tasks: Task[], archived: Task[]) =>
    indexCalendarDays(tasks, archived)
      .get(dueDate)
      ?.map(({ id }) => id);
  expect(ids([], [finished, copy])).toEqual([1]);
  expect(ids([finished], [copy])).toEqual([1]);
  // The finished task has another twin key than the open ones, because only it has a closing time.
  // It is left out because it shares day, type and id 1 with an open task.
  expect(ids(open, [finished])).toEqual([1, 7]);
});

it('lists open items first, and moved ones at the place that the user gave them', () => {
  const items = indexCalendarDays(
    [
      task({ id: 1, text: 'a', dueDate, done: true }),
      task({ id: 2, text: 'b', dueDate }),
      task({ id: 3, text: 'c', dueDate, calendarOrder: 0 }),
    ],
    [],
  ).get(dueDate);
  expect(listDayItems(items).map(({ id }) => id)).toEqual([2, 3, 1]);
  // Without a `calendarOrder`, the place is the index times 10,000. Here 1, 2 and 3 stand at 0,
  // 10,000 and 0, and the stable sort keeps 1 before 3.
  expect(inCalendarOrder(items ?? []).map(({ id }) => id)).toEqual([1, 3, 2]);
});

it.each([
  ['2026-09-21', ''],
  ['2026-09-21 9:05', '09:05'],
  ['2026-09-21T07:30:00.000Z', '09:30'],
  [null, ''],
])('reads the time of day of %s', (value, time) => {
  expect(getTimeOfDay(value)).toBe(time);
});

it.each([
  [new Date(2026, 1, 10), '2026-01-26', 35],
  [new Date(2027, 1, 10), '2027-02-01', 28],
  [new Date(2026, 7, 10), '2026-07-27', 42],
])('draws a month in whole weeks from Monday: %s', (month, firstDay, count) => {
  const grid = getMonthGrid(month);
  // The `sv` locale writes `YYYY-MM-DD` in local time; a UTC text could name the day before.
  expect(grid[0]?.date.toLocaleDateString('sv')).toBe(firstDay);
  expect(grid).toHaveLength(count);
});
