/*
 * Checks that tasks are found by present and former ids, in a plain list and in a tree, and that a
 * change of id is recorded.
 */
import { expect, test } from 'vitest';
import { findTaskByReference, findTaskInTreeByReference, taskWithPreviousId } from './taskIdentity';

type Task = { id: number | string; previousTaskIds?: string[]; subtasks?: Task[] };

/**
 * 5 is a former id of the first task and the present id of one two levels down, so a search must
 * prefer the second although it comes later.
 */
const tasks: Task[] = [
  { id: 1, previousTaskIds: ['5', '7'] },
  { id: '2', subtasks: [{ id: 3, subtasks: [{ id: 5 }] }] },
];

test.each<[string, typeof findTaskByReference, number | string, number | string | undefined]>([
  ['a number finds an id that is a text', findTaskByReference, 2, '2'],
  ['a former id still leads to its task', findTaskByReference, 7, 1],
  ['sub-tasks are not searched in a plain list', findTaskByReference, 3, undefined],
  ['a present id anywhere in the tree wins over a former one', findTaskInTreeByReference, '5', 5],
])('%s', (_rule, find, id, found) => {
  expect(find(tasks, id)?.id).toBe(found);
});

test('a task with a new id keeps its former ids, each once and the oldest first', () => {
  // The first call joins '0', '1' and the old id 1, and drops the double; the second adds '2'.
  const moved = taskWithPreviousId(
    taskWithPreviousId({ id: 1, previousTaskIds: ['0', '1'] }, 2),
    3,
  );
  expect(moved).toEqual({ id: 3, previousTaskIds: ['0', '1', '2'] });
});
