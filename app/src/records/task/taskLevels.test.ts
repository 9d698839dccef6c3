/*
 * Moves tasks between the top level and the sub-tasks of a parent, and checks the resulting order,
 * the fields of the moved task and each reason for a refusal. The moves run while the tables are
 * built and all start from the same `tasks`, so the expected results hold only because a move
 * returns new lists and leaves its input alone.
 */
import { expect, test } from 'vitest';
import type { Task } from './task';
import { moveTaskLevel, type TaskLevelMove } from './taskLevels';

const now = '2026-09-18T08:24:00.000Z';
const task = (id: number, fields: Partial<Task> = {}): Task => ({
  id,
  text: `Task ${id}`,
  ...fields,
});

/**
 * Sub-task 12 has another page than its parent, so that a promotion shows which of the two wins.
 */
const home = task(1, {
  order: 0,
  partition: 'brain-dump-secondary',
  subtasks: [task(11, { order: 0 }), task(12, { order: 1, partition: 'all', done: true })],
});
/**
 * Task 4 is archived and serves as the inactive parent. It has no `order`, so the renumbering has
 * to give it one.
 */
const tasks = [home, task(2, { order: 1 }), task(3, { order: 2 }), task(4, { archivedAt: now })];

const demote = (sourceId: number, parentId: number, more: Partial<TaskLevelMove> = {}) =>
  moveTaskLevel(tasks, { direction: 'demote', sourceId, parentId, now, ...more });
const promote = (sourceId: number, parentId: number, more: Partial<TaskLevelMove> = {}) =>
  moveTaskLevel(tasks, { direction: 'promote', sourceId, parentId, now, ...more });

/**
 * Reduces a list to its ids, with a parent written as its id and those of its sub-tasks.
 */
const outline = (list: readonly Task[]) =>
  list.map(({ id, subtasks }) => (subtasks?.length ? [id, subtasks.map((sub) => sub.id)] : id));

// A dropped task goes in front of what stood at that place: index 1 in [11, 12] gives [11, 3, 12],
// and target 3 gives 2, 11, 3.
test.each<[string, ReturnType<typeof moveTaskLevel>, unknown]>([
  ['a demoted task comes last', demote(2, 1), [[1, [11, 12, 2]], 3, 4]],
  [
    'a demoted task comes where it was dropped',
    demote(3, 1, { targetSubIndex: 1 }),
    [[1, [11, 3, 12]], 2, 4],
  ],
  ['a promoted task comes after its parent', promote(11, 1), [[1, [12]], 11, 2, 3, 4]],
  [
    'a promoted task takes the place of the task on which it was dropped',
    promote(11, 1, { targetId: 3 }),
    [[1, [12]], 2, 11, 3, 4],
  ],
])('%s', (_rule, moved, expected) => {
  expect(moved.ok).toBe(true);
  expect(outline(moved.tasks)).toEqual(expected);
  expect(moved.tasks.map(({ order }) => order)).toEqual(moved.tasks.map((_, index) => index));
});

// Defaults only fill gaps: the colour is added, but `done: false` does not replace the sub-task's
// own true.
test('a promoted task joins the page of its parent and keeps its own fields', () => {
  const { tasks: moved } = promote(12, 1, { defaults: { colorClass: 'bg-blue-50', done: false } });
  expect(moved[1]).toEqual({
    ...task(12, { done: true, colorClass: 'bg-blue-50', subtasks: [] }),
    partition: 'brain-dump-secondary',
    order: 1,
    updatedAt: now,
    orderUpdatedAt: now,
  });
});

// `conflict` covers a task that is its own parent, an id that is not where the move expects it,
// and a source that differs from what the user saw. An id also counts as taken if another list
// holds it in a sub-task or as a former id, even as the text '11' for the number 11.
test.each<[string, ReturnType<typeof moveTaskLevel>]>([
  ['invalid', demote(2, 1, { direction: 'sideways' as 'demote' })],
  ['has_children', demote(1, 2)],
  ['inactive', demote(2, 4)],
  ['conflict', demote(2, 2)],
  ['conflict', demote(9, 1)],
  ['conflict', promote(2, 1)],
  ['conflict', promote(11, 1, { targetId: 9 })],
  ['conflict', demote(2, 1, { expectedSource: task(2, { text: 'As it was before' }) })],
  [
    'identity_conflict',
    demote(2, 1, { reservedCollections: [[task(5, { subtasks: [task(2)] })]] }),
  ],
  [
    'identity_conflict',
    promote(11, 1, { reservedCollections: [[task(5, { previousTaskIds: ['11'] })]] }),
  ],
])('a move is refused as %s and changes nothing', (reason, refused) => {
  expect(refused).toEqual({ ok: false, reason, tasks });
});
