import { expect, test } from 'vitest';
import { followStamps } from './followStamps';
import type { Task } from './task';

const [before, now, ahead] = ['08:00', '08:24', '11:24'].map(
  (time) => `2026-09-18T${time}:00.000Z`,
) as [string, string, string];
const afterAhead = ahead.replace('.000', '.001');
const task: Task = { id: 1, text: 'Tea', order: 0, updatedAt: before, orderUpdatedAt: before };
const later = { ...task, updatedAt: ahead, orderUpdatedAt: ahead };
const edit = { text: 'Coffee', updatedAt: now };
const move = { order: 1, updatedAt: now, orderUpdatedAt: now };

test.each<[string, Task, Partial<Task>, Partial<Task>]>([
  ['an edit has the time of this device', task, edit, edit],
  ['but follows one of a clock that is ahead', later, edit, { ...edit, updatedAt: afterAhead }],
  ['a move is no edit', task, move, { ...move, updatedAt: before }],
  [
    'and follows the last move',
    later,
    move,
    { ...move, updatedAt: ahead, orderUpdatedAt: afterAhead },
  ],
  [
    'so does a step',
    { ...later, subtasks: [later] },
    { subtasks: [{ ...later, ...edit }], updatedAt: now },
    { subtasks: [{ ...later, ...edit, updatedAt: afterAhead }], updatedAt: afterAhead },
  ],
])('%s', (_rule, known, change, stamped) => {
  const other = { ...task, id: 2 };
  const list = followStamps([known, other], [other, { ...known, ...change }]);
  expect(list).toEqual([other, { ...known, ...stamped }]);
  expect(list[0]).toBe(other);
});
