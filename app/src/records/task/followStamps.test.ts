/*
 * Checks the times that `followStamps` gives to changed tasks. The first test compares edits,
 * moves and changed steps against records stamped by a clock that is ahead; the second follows one
 * task through several edits and looks at the times noted for its fields.
 */
import { expect, test } from 'vitest';
import { followStamps } from './followStamps';
import type { Task } from './task';

const [before, now, ahead] = ['08:00', '08:24', '11:24'].map(
  (time) => `2026-09-18T${time}:00.000Z`,
) as [string, string, string];
const afterAhead = ahead.replace('.000', '.001');
const task: Task = { id: 1, text: 'Tea', order: 0, updatedAt: before, orderUpdatedAt: before };
/**
 * Stamped three hours after `now`, as by a device whose clock is ahead.
 */
const later = { ...task, updatedAt: ahead, orderUpdatedAt: ahead };
const edit = { text: 'Coffee', updatedAt: now };
const move = { order: 1, updatedAt: now, orderUpdatedAt: now };

// Each row has the known task, the change and the fields expected afterwards. In the last row the
// task's own edit must also pass its newest step, so both end one millisecond after `ahead`.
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
  // An untouched task stays the same object, even at another place in the list.
  expect(list[0]).toBe(other);
});

test('a task notes when each field was changed, and forgets that after 60 days', () => {
  // The finder finds nothing, but passing one is what turns on the noting of fields.
  const change = (known: Task, fields: Partial<Task>, updatedAt: string) =>
    followStamps([known], [{ ...known, ...fields, updatedAt }], () => undefined)[0] as Task;
  const [madeAt, textAt, doneAt, dueAt] = [before, now, ahead, '2026-11-18T08:00:00.000Z'].map(
    (time) => Date.parse(time),
  ) as [number, number, number, number];
  const renamed = change(task, { text: 'Coffee' }, now);
  // `rest` is the time for fields without an entry of their own, here that of the task before its
  // first noted edit.
  expect(renamed._edits).toEqual({ at: textAt, rest: madeAt, fields: { text: textAt } });
  const done = change(renamed, { done: true, completedAt: ahead }, ahead);
  expect(done._edits?.fields).toEqual({ text: textAt, done: doneAt });
  // Also in the same millisecond, a change is later than the one before it.
  const again = change(done, { text: 'Tea' }, ahead);
  // The given time equals the known one, so the changed text alone reveals the edit and moves the
  // stamp on by a millisecond.
  expect(again).toMatchObject({ updatedAt: afterAhead, _edits: { fields: { text: doneAt + 1 } } });
  const planned = change(done, { dueDate: '2026-12-01' }, '2026-11-18T08:00:00.000Z');
  // Both older entries are more than 60 days old by now. They are dropped, and `rest` rises to the
  // later of them, `doneAt`.
  expect(planned._edits).toEqual({ at: dueAt, rest: doneAt, fields: { dueDate: dueAt } });
});
