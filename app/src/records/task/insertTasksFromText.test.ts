/*
 * Checks both ways in which captured text enters a task list: as new tasks on top, and as a
 * sub-task at a path. The two share one list and one set of taken ids, so the tests also show
 * which ids are skipped and that a refused text inserts nothing.
 */
import { expect, test } from 'vitest';
import { addSubtaskAtPath } from './addSubtaskAtPath';
import { insertTasksFromText } from './insertTasksFromText';
import type { Task } from './task';

const now = '2026-09-18T08:24:00.000Z';
const tasks: Task[] = [
  { id: 1000, text: 'Old', order: 2, subtasks: [{ id: '1001', text: 'Part' }] },
];
/**
 * Counting from 1000, the list itself uses 1000 and 1001, and 1003 and 1004 are reserved. The free
 * ids are therefore 1002, then 1005 and onwards.
 */
const options = {
  now,
  startId: 1000,
  reservedIds: ['1003'],
  reservedCollections: [[{ id: 1004, text: 'Gone' }]],
};

test('captured tasks come on top in their order, each with an id that nothing else ever had', () => {
  const result = insertTasksFromText(tasks, 'A @明天\n- [x] a\nB\nC', {
    ...options,
    partition: 'all',
  });
  if (!result.ok) throw new Error(result.reason);
  // A task draws its id before its sub-tasks do: A gets 1002, its step 1005, B 1006 and C 1007.
  expect(result).toMatchObject({ id: '1002', ids: ['1002', '1006', '1007'] });
  // The new tasks are numbered below the old one, which keeps its order of 2 and needs no new
  // stamp.
  expect(result.tasks.map(({ text, order }) => [text, order])).toEqual([
    ['A', -3],
    ['B', -2],
    ['C', -1],
    ['Old', 2],
  ]);
  expect(result.tasks[0]).toMatchObject({
    partition: 'all',
    dueDate: '2026-09-19',
    done: false,
    createdAt: now,
    orderUpdatedAt: now,
    subtasks: [
      { id: 1005, text: 'a', dueDate: null, done: true, order: 0, createdAt: now, updatedAt: now },
    ],
  });
});

test.each([
  ['invalid', tasks, ' \n---', {}],
  ['invalid', { not: 'a list' } as unknown as Task[], 'A', {}],
  ['invalid', tasks, null as unknown as string, {}],
  [
    'id_unavailable',
    tasks,
    'A',
    { startId: Number.MAX_SAFE_INTEGER, reservedIds: [Number.MAX_SAFE_INTEGER] },
  ],
])('nothing is inserted: %s', (reason, list, text, more) => {
  // In the last row the only id left to try is the largest safe integer, and it is reserved.
  expect(insertTasksFromText(list, text, more)).toEqual({ ok: false, reason });
});

test('a line becomes the last sub-task of the record at the path, or changes nothing', () => {
  // The ids are given in the other type than the stored ones, text for number and number for text,
  // and still match.
  const { tasks: changed, added } = addSubtaskAtPath(
    tasks,
    '1000',
    [1001],
    'New\nstep @明天',
    options,
  );
  expect(added).toBe(true);
  // The new time is set on both records along the path, not just on the direct parent.
  expect(changed[0]).toMatchObject({
    updatedAt: now,
    subtasks: [
      {
        updatedAt: now,
        subtasks: [{ id: 1002, text: 'New\nstep', dueDate: '2026-09-19', done: false, order: 0 }],
      },
    ],
  });
  // The first path names a step that does not exist; the second line is empty once its date is
  // taken out.
  for (const [path, line] of [
    [[9], 'New'],
    [[], '@明天'],
  ] as const) {
    expect(addSubtaskAtPath(tasks, 1000, path, line, options)).toEqual({ tasks, added: false });
  }
});
