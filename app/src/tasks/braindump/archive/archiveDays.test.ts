/*
 * Checks which date decides the day of a task, and how days and tasks are ordered. The late
 * evening case needs a local time zone at least an hour and a half ahead of UTC, where 22:30 UTC
 * already belongs to the next day.
 */
import { expect, test } from 'vitest';
import type { Task } from '../../../records/task/task';
import { groupByDay } from './archiveDays';

const archivedAt = '2026-09-18T08:00:00.000Z';

test.each<[string, Partial<Task>, string]>([
  ['a planned task under its due day', { dueDate: '2026-09-10', archivedAt }, '2026-09-10'],
  [
    'a cancelled task under the day when it was cancelled',
    { cancelledAt: archivedAt, dueDate: '2026-09-10' },
    '2026-09-18',
  ],
  [
    'a task of a late evening under its local day',
    { archivedAt: '2026-09-17T22:30:00.000Z' },
    '2026-09-18',
  ],
  [
    'a task with an unreadable due date under the day when it was archived',
    { dueDate: 'soon', archivedAt },
    '2026-09-18',
  ],
  ['a task without any readable date under none', { dueDate: 'soon', archivedAt: '' }, ''],
])('%s', (_rule, dates, day) => {
  expect(groupByDay([{ id: 1, text: 'Task', ...dates }])).toMatchObject([{ day }]);
});

test('the newest day and task come first, and those without a date last', () => {
  const dates = [
    '',
    '2026-09-01',
    '2026-09-17T09:00:00Z',
    '',
    '2025-12-31',
    '2026-09-17T10:00:00Z',
    '2026-09-01',
  ];
  // Each task takes its index as its id, so the expected ids point back into `dates`.
  const days = groupByDay(dates.map((dueDate, id) => ({ id, text: 'Task', dueDate })));
  // Each row is the day, the number of tasks before it, then its ids. Ids 1 and 6 share a time and
  // keep their input order.
  expect(days.map(({ day, before, tasks }) => [day, before, ...tasks.map(({ id }) => id)])).toEqual(
    [
      ['2026-09-17', 0, 5, 2],
      ['2026-09-01', 2, 1, 6],
      ['2025-12-31', 4, 4],
      ['', 5, 0, 3],
    ],
  );
});
