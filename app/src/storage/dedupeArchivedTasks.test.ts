/*
 * Pins down which finished tasks count as copies of one another, what the merged record keeps and
 * which ids are reported as removed.
 */
import { expect, test } from 'vitest';
import type { Task } from '../records/task/task';
import { dedupeArchivedTasks } from './dedupeArchivedTasks';

const task = (id: number | string, more: Partial<Task> = {}): Task => ({
  id,
  text: '吃药',
  done: true,
  ...more,
});
const early = '2026-09-01T08:00:00.000Z';
const late = '2026-09-02T08:00:00.000Z';

test.each<[string, Task[], Task[], number[]]>([
  [
    'copies with one id become one record with the latest times',
    [task(5, { archivedAt: early, liked: true }), task(4), task('5', { archivedAt: late })],
    [task(5, { archivedAt: late, liked: true }), task(4)],
    [],
  ],
  [
    'an id with a fraction goes to the record with the same whole id',
    [task(5.5, { partition: 'all' }), task(5, { text: ' 吃药 ' }), task(6), task(7.5)],
    [task(5, { text: ' 吃药 ', partition: 'all' }), task(6), task(7.5)],
    [5.5],
  ],
  [
    'an id that another task still has does not count as removed',
    [task(5.5), task(5), task(5.5, { text: 'Rest' })],
    [task(5), task(5.5, { text: 'Rest' })],
    [],
  ],
])('%s', (_rule, tasks, cleaned, removedIds) => {
  expect(dedupeArchivedTasks(tasks)).toEqual({ tasks: cleaned, removedIds });
});

test('other texts, other steps, open tasks and traces of a merge stay', () => {
  const tasks = [
    task(5),
    task(5, { text: 'Rest' }),
    task(5, { subtasks: [{ id: 1, text: 'Water' }] }),
    task(5, { done: false }),
    task(5, { mergedInto: 1, mergeOperationId: 'merge' }),
  ];
  // toBe asks for the very same array, not an equal copy: without a merge, the input itself is
  // handed back.
  expect(dedupeArchivedTasks(tasks).tasks).toBe(tasks);
});
