/*
 * Checks how tasks are divided among the pages of the list, with three shared records that no test
 * changes.
 */
import { expect, test } from 'vitest';
import type { Task, TaskPartition } from './task';
import {
  BRAIN_DUMP_PARTITIONS,
  findTaskOrFirst,
  getOpenTasksInPartition,
  getTaskPartition,
} from './taskPartition';

/**
 * Without a `partition` it counts as a task of the primary page.
 */
const unpaged: Task = { id: 1, text: 'Of no page' };
const second: Task = { id: 2, text: 'Of the second page', partition: 'brain-dump-secondary' };
/**
 * Names the page `all` but is done, so no case below expects it.
 */
const done: Task = { id: 3, text: 'Done', partition: 'all', done: true };

test.each<[TaskPartition, Task[]]>([
  ['all', [unpaged, second]],
  ['brain-dump-primary', [unpaged]],
  ['brain-dump-secondary', [second]],
])('the open tasks of %s', (partition, open) => {
  expect(getOpenTasksInPartition([unpaged, second, done], partition)).toEqual(open);
});

test('for a page without open tasks, those of all pages are returned', () => {
  expect(getOpenTasksInPartition([second], 'brain-dump-primary')).toEqual([second]);
});

test('if a task is gone, the first one is returned', () => {
  // The fallback would give the first task, so this passes only if the text '2' matches the number
  // 2.
  expect(findTaskOrFirst([unpaged, second], '2')).toBe(second);
  expect(findTaskOrFirst([unpaged, second], 9)).toBe(unpaged);
  expect(findTaskOrFirst([], 9)).toBeNull();
});

test('every known page of a task is read as it is stored', () => {
  // Unknown values are read as the primary page, so a page added to the constant but not to
  // `getTaskPartition` fails here.
  for (const partition of Object.values(BRAIN_DUMP_PARTITIONS)) {
    expect(getTaskPartition({ id: 1, text: 'Tea', partition })).toBe(partition);
  }
});
