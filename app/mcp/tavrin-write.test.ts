/*
 * Checks how the write functions change lists of tasks and cards, which versions and ids they
 * give, and which codes they refuse with. The time is passed in as `AT`, so stamps and new ids can
 * be compared exactly. Most tests start from the same frozen `LIST`, and a function that wrote to
 * it would throw, since modules run in strict mode.
 */
import { expect, test } from 'vitest';
import type { Task } from '../src/records/task/task';
import { isBoardItemDeleted } from '../src/utils/boardSync';
import {
  applyArchiveTask,
  applyCreateBoardItem,
  applyCreateTask,
  applyUpdateTask,
} from './tavrin-write';

/**
 * The same moment as `NOW`, in milliseconds. It also serves as the id of a task in `LIST`, so that
 * new ids made from this time meet one that is taken.
 */
const AT = Date.parse('2026-09-18T08:24:00.000Z');
const NOW = '2026-09-18T08:24:00.000Z';
const EARLIER = '2026-09-17T10:00:00.000Z';

/** Freezes a value with all that it holds: the functions must not change what they are given. */
function freeze<Value>(value: Value): Value {
  // `typeof null` is `object`, so null members come here too, and `?? {}` gives them no members to
  // visit.
  for (const member of Object.values(value ?? {})) if (typeof member === 'object') freeze(member);
  return Object.freeze(value);
}
/**
 * The last entry can't be read as a task. It is here to show that a write keeps such entries in
 * their place.
 */
const LIST = freeze([
  { id: AT, text: 'Tea', order: 4, updatedAt: EARLIER },
  {
    id: 'a',
    text: 'Rice',
    subtasks: [
      { id: 1, text: 'Wash' },
      { id: AT + 1, text: 'Cook' },
    ],
  },
  'no task',
]) as unknown as Task[];

test('new tasks stand on top in the order of their lines, under ids that no other has', () => {
  const { tasks, task } = applyCreateTask(LIST, { text: ' Milk ', dueDate: '2026-09-19' }, AT);
  expect(tasks).toEqual([task, ...LIST]);
  // The id is `AT + 2` because the task Tea has `AT` and the step Cook has `AT + 1`: ids of steps
  // count as taken too.
  expect(task).toMatchObject({ id: AT + 2, text: 'Milk', dueDate: '2026-09-19', order: -1 });

  const outline = {
    id: 'x',
    input: 'Cake @tomorrow\n- [x] Eggs\nPlan',
    subtaskInput: 'One\n\n- Two',
  };
  // The first task takes the id of the body and the second adds its index, which gives `x-1`. Both
  // `subtaskInput` lines become steps of Plan, the last task, and the blank line between them is
  // dropped.
  const made = applyCreateTask(LIST, outline, AT).tasks.slice(0, 2);
  expect(made).toMatchObject([
    {
      id: 'x',
      text: 'Cake',
      order: -2,
      dueDate: '2026-09-19',
      subtasks: [{ text: 'Eggs', completedAt: NOW }],
    },
    { id: 'x-1', text: 'Plan', order: -1, subtasks: [{ text: 'One' }, { text: 'Two' }] },
  ]);
  // The outline is sent again after its first task was archived.
  const left = made.slice(1);
  // The ids come from the body, so the repeat is recognised by `x-1` alone. Nothing is added, and
  // the task that was found is the answer.
  expect(applyCreateTask(left, outline, AT)).toEqual({ tasks: left, task: left[0] });
});

test('a change touches only what it names', () => {
  // One change of each kind: by id, a deletion, and a new step. The id `'1'` is a string here but
  // has to find the step whose id is the number 1.
  const subtasks = [{ id: '1', done: true }, { id: AT + 1, deleted: true }, { text: 'Serve' }];
  const { tasks, task } = applyUpdateTask(LIST, 'a', { subtasks }, AT);
  expect(tasks).toEqual([LIST[0], task, LIST[2]]);
  expect(task).toMatchObject({
    text: 'Rice',
    updatedAt: NOW,
    subtasks: [
      { id: 1, text: 'Wash', done: true, completedAt: NOW },
      { id: AT + 2, text: 'Serve' },
    ],
  });
  // Finishing a step doesn't finish its task, and a field that wasn't named isn't filled in.
  expect(task.done).toBeUndefined();

  // Another device's clock is ahead.
  const ahead = [{ id: 1, text: 'Tea', updatedAt: '2026-09-18T09:00:00.000Z' }];
  const done = applyUpdateTask(ahead, 1, { done: true }, AT).task;
  // The new version has to be later than the stored one, so it is that one plus a millisecond.
  // `completedAt` still takes the given time.
  expect(done).toMatchObject({ completedAt: NOW, updatedAt: '2026-09-18T09:00:00.001Z' });
});

// A row without an `id` is sent to Tea, whose version is `EARLIER`. That is why both `NOW` and
// null conflict, while `EARLIER` alone passes the version and has nothing to change.
test.each<[string, object]>([
  ['task_not_found', { id: 'b', text: 'x' }],
  ['version_conflict', { expectedUpdatedAt: NOW, text: 'x' }],
  ['version_conflict', { expectedUpdatedAt: null, text: 'x' }],
  ['nothing_to_change', { expectedUpdatedAt: EARLIER }],
  ['invalid_text', { text: ' ' }],
  ['invalid_due_date', { dueDate: 'soon' }],
  ['invalid_due_date', { dueDate: '2026-02-30' }],
  ['unknown_field', { constructor: 1 }],
  ['invalid_subtasks', { subtasks: [{ id: 1, deleted: true, text: 'x' }] }],
  ['invalid_subtasks', { subtasks: {} }],
  ['subtask_not_found', { subtasks: [{ id: 9, done: true }] }],
])('%s refuses %j', (code, { id = AT, ...body }: { id?: Task['id'] }) => {
  expect(() => applyUpdateTask(LIST, id, body, AT)).toThrow(code);
});

test('a finished task goes to the archive, and no merge brings it back', () => {
  const task = { id: '__proto__', text: 'Tea', done: true, updatedAt: EARLIER };
  // `JSON.parse` makes `__proto__` a real key. Written in an object literal, it would address the
  // prototype, and the mark would be lost.
  const deletedIds = freeze({
    'nefo-archived-tasks': JSON.parse('{"__proto__":"2026-09-18T09:00:00.000Z"}'),
    'nefo-tasks': { 7: EARLIER },
  });
  const moved = applyArchiveTask([...LIST, task], [task], deletedIds, task.id, AT);
  // The archive held a copy with the same id before. It is replaced, so the task stands there
  // once.
  expect(moved.tasks).toEqual(LIST);
  expect(moved.archivedTasks).toEqual([moved.task]);
  // A device whose clock is ahead had deleted the task from the archive.
  const later = '2026-09-18T09:00:00.001Z';
  expect(moved.task).toMatchObject({ archivedAt: NOW, completedAt: NOW, updatedAt: later });
  // Compared as text, so that the key `__proto__` shows. The entry for the archive is gone, since
  // its only mark was that of this task.
  expect(JSON.stringify(moved.deletedIds)).toBe(
    `{"nefo-tasks":{"7":"${EARLIER}","__proto__":"${later}"}}`,
  );
  expect(() => applyArchiveTask(LIST, [], {}, AT, AT)).toThrow('task_not_complete');
});

test('a card from outside stays on the board, even if one with its id was deleted before', () => {
  const body = { id: 'n', content: ' * Tea\n', tab: ' Home ', thought: ' Green ' };
  const { items, item } = applyCreateBoardItem([], body, AT);
  expect(items).toEqual([item]);
  expect(item).toMatchObject({
    content: '* Tea',
    partition: 'Home',
    thoughts: [{ content: 'Green' }],
  });
  // The card must outlast a deletion that was recorded before it was created.
  expect(isBoardItemDeleted(item, EARLIER)).toBe(false);
  // A blank thought is trimmed to nothing, and the card then gets no `thoughts` at all.
  expect(
    applyCreateBoardItem(items, { content: 'x', thought: ' ' }, AT).item.thoughts,
  ).toBeUndefined();
});
