/*
 * Checks the functions that change nested tasks by returning new records. The tests share a tree
 * of three levels (1, 2, 3) and one fixed time, so whole results can be compared.
 */
import { expect, test } from 'vitest';
import type { Task, TaskId } from './task';
import { changeAtPath, removeSubtask, renumberOrder, toggleTaskDone } from './taskTree';

const now = '2026-09-18T08:24:00.000Z';
const leaf: Task = { id: 3, text: 'Leaf' };
const task: Task = { id: 1, text: 'Root', subtasks: [{ id: 2, text: 'Branch', subtasks: [leaf] }] };

test('a sub-task is ticked off and opened again, and every record above it gets the time of the change', () => {
  const toggle = (tasks: readonly Task[], ...path: TaskId[]) =>
    changeAtPath(tasks, path, now, (subtask) => toggleTaskDone(subtask, now));
  // The path mixes texts and numbers, as ids may be stored as either.
  const done = toggle([task], 1, '2', 3);
  expect(done[0]).toEqual({
    ...task,
    updatedAt: now,
    subtasks: [
      {
        id: 2,
        text: 'Branch',
        updatedAt: now,
        subtasks: [{ ...leaf, done: true, completedAt: now, updatedAt: now }],
      },
    ],
  });
  // Opening a task again stores null as `completedAt` instead of leaving the field out.
  expect(toggle(done, 1, 2, 3)[0]?.subtasks?.[0]?.subtasks?.[0]).toMatchObject({
    done: false,
    completedAt: null,
  });
  // No record has the id 4. The unchanged list is handed up through each level, so even the root
  // is the same object.
  expect(toggle([task], 1, 2, 4)[0]).toBe(task);
});

test('only direct sub-tasks are removed', () => {
  expect(removeSubtask(task, '2', now)).toEqual({ ...task, subtasks: [], updatedAt: now });
  // The leaf lies one level too deep to be removed. Only the sub-tasks are compared, because
  // `updatedAt` is set even so.
  expect(removeSubtask(task, 3, now).subtasks).toEqual(task.subtasks);
});

test('a new order touches only the records that moved', () => {
  const stays = { ...leaf, order: 0 };
  const moves = { ...leaf, order: 5 };
  const [first, second] = renumberOrder([stays, moves], now);
  expect(first).toBe(stays);
  expect(second).toEqual({ ...leaf, order: 1, updatedAt: now, orderUpdatedAt: now });
});
