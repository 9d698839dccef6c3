/*
 * Checks which group each task lands in, and in what order, for a selected day with items and for
 * one without.
 */
import { expect, it } from 'vitest';
import type { Task } from '../../records/task/task';
import { indexCalendarDays } from './calendarItems';
import { getSidebarGroups } from './sidebarGroups';

it('groups the tasks of the selected day, those of other days except today, and those without a date', () => {
  const task = (id: number, dueDate?: string, fields: Partial<Task> = {}) => ({
    id,
    dueDate,
    text: `${id}`,
    ...fields,
  });
  const tasks = [
    task(1, '2026-09-17'),
    task(2, '2026-09-18'),
    task(3, '2026-09-21', { calendarOrder: 30_000 }),
    task(4, '2026-09-22', { calendarOrder: 0 }),
    task(5, '2026-09-22', { done: true }),
    task(6, 'soon'),
    task(7),
  ];
  const list = (selected: string) =>
    getSidebarGroups(tasks, indexCalendarDays(tasks, []).get(selected), selected, '2026-09-18').map(
      ({ id, items }) => [id, ...items.map(({ id }) => id)],
    );

  // Task 2 is due today and task 5 is done, so both are left out. Task 6 has a date that gives no
  // day, so it is neither pending nor unassigned. Task 4 precedes 3 by `calendarOrder`.
  expect(list('2026-09-17')).toEqual([
    ['day', 1],
    ['pending', 4, 3],
    ['unassigned', 7],
  ]);
  expect(list('2026-09-20')).toEqual([['day'], ['pending', 1, 4, 3], ['unassigned', 7]]);
});
