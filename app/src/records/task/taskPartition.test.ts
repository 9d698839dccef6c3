import { expect, test } from 'vitest';
import type { Task, TaskPartition } from './task';
import {
  BRAIN_DUMP_PARTITIONS,
  findTaskOrFirst,
  getOpenTasksInPartition,
  getTaskPartition,
} from './taskPartition';

const unpaged: Task = { id: 1, text: 'Of no page' };
const second: Task = { id: 2, text: 'Of the second page', partition: 'brain-dump-secondary' };
const done: Task = { id: 3, text: 'Done', partition: 'all', done: true };

test.each<[TaskPartition, Task[]]>([
  ['all', [unpaged, second]],
  ['brain-dump-primary', [unpaged]],
  ['brain-dump-secondary', [second]],
])('the open tasks of %s', (partition, open) => {
  expect(getOpenTasksInPartition([unpaged, second, done], partition)).toEqual(open);
});

test('a page without open tasks offers those of all pages', () => {
  expect(getOpenTasksInPartition([second], 'brain-dump-primary')).toEqual([second]);
});

test('the first task stands in for one that is gone', () => {
  expect(findTaskOrFirst([unpaged, second], '2')).toBe(second);
  expect(findTaskOrFirst([unpaged, second], 9)).toBe(unpaged);
  expect(findTaskOrFirst([], 9)).toBeNull();
});

test('a task stays on every page that there is', () => {
  for (const partition of Object.values(BRAIN_DUMP_PARTITIONS)) {
    expect(getTaskPartition({ id: 1, text: 'Tea', partition })).toBe(partition);
  }
});
