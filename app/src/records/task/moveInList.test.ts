/*
 * Checks that a move on one page rearranges only the tasks shown there, renumbers the whole list
 * and gives new times just to tasks whose number changed.
 */
import { expect, test } from 'vitest';
import { moveOnPage } from './moveInList';
import type { Task } from './task';

const before = '2026-09-01T08:00:00.000Z';
const now = '2026-09-18T08:24:00.000Z';
const task = (id: number, partition: string): Task => ({
  id,
  text: `Task ${id}`,
  partition,
  order: id,
  updatedAt: before,
});
const tasks = [task(0, 'all'), task(1, 'all'), task(2, 'brain-dump-secondary'), task(3, 'all')];
tasks.push(task(4, 'brain-dump-secondary'));

// The first page shows all five tasks. The second shows only 2 and 4, which swap places around
// task 3.
test.each([
  ['all', 0, 3, [1, 2, 3, 0, 4]],
  ['brain-dump-secondary', 4, 2, [0, 1, 4, 3, 2]],
] as const)('on page %s task %i goes to the place of %i', (page, id, target, ids) => {
  const moved = moveOnPage(tasks, page, id, target, now) ?? [];
  expect(moved.map((task) => task.id)).toEqual(ids);
  expect(moved.map((task) => task.order)).toEqual([0, 1, 2, 3, 4]);
  // A merge keeps the order of whichever device moved a task last.
  for (const task of moved) {
    // Each task starts with its id as its order, so equality means that its number did not change.
    const at = task.order === task.id ? before : now;
    expect(task).toMatchObject({ updatedAt: at, orderUpdatedAt: at });
  }
});

test('moving a task that is gone changes nothing', () => {
  expect(moveOnPage(tasks, 'all', 9, 0, now)).toBeNull();
  // Task 0 exists, but not on this page, so it counts as gone.
  expect(moveOnPage(tasks, 'brain-dump-secondary', 4, 0, now)).toBeNull();
});
