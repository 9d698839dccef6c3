/*
 * Checks the index from a card's id to the tasks and steps that link to it. The first test covers
 * its content across the three lists, the second the identity of its results, which depends on
 * calling one indexer repeatedly, since it remembers its last index.
 */
import { expect, test } from 'vitest';
import type { Task } from '../task/task';
import { createBoardBacklinkIndexer } from './boardBacklinks';

const linking = (id: number, boardId: number, more: Partial<Task> = {}): Task => ({
  id,
  text: `Read [the post](tavrin://board/${boardId})`,
  ...more,
});

test('a card has backlinks to the tasks and steps that link to it, each from the first list with its id', () => {
  const step = linking(12, 7, { done: true });
  const plan: Task = {
    id: 1,
    text: 'Plan',
    subtasks: [{ id: 11, text: 'Look', subtasks: [step] }],
  };
  const leftStep = linking(21, 7);
  // Task 1 is missing from the result because the active `plan` has the same id, though `plan`
  // itself has no link of its own in its text.
  const archived = [linking(1, 7), linking(2, 7, { done: true, subtasks: [leftStep] })];
  // Task 2 is already in the archive, so only task 3 counts here.
  const cancelled = [linking(2, 7), linking(3, 7)];

  const links = createBoardBacklinkIndexer()([plan], archived, cancelled).get('7');

  expect(links).toEqual([
    { task: plan, state: 'active', editable: true, storedState: null, parentId: 1, path: [] },
    {
      task: step,
      state: 'completed',
      editable: true,
      storedState: null,
      parentId: 1,
      path: [11, 12],
    },
    {
      task: archived[1],
      state: 'archived',
      editable: false,
      storedState: 'completed',
      parentId: 2,
      path: [],
    },
    {
      task: leftStep,
      state: 'active',
      editable: true,
      storedState: 'completed',
      parentId: 2,
      path: [21],
    },
    {
      task: cancelled[1],
      state: 'cancelled',
      editable: false,
      storedState: 'cancelled',
      parentId: 3,
      path: [],
    },
  ]);
});

test('a change keeps the backlinks of other cards as the same objects', () => {
  const index = createBoardBacklinkIndexer();
  const [post, film, milk] = [linking(1, 7), linking(2, 8), { id: 3, text: 'Buy milk' }];
  const before = index([post, film, milk], [], []);

  // `milk` links to no card, so even the whole map must be the former one; `toBe` compares
  // identity.
  expect(index([post, film, { ...milk, done: true }], [], [])).toBe(before);

  // Only the backlink of card 8 is built anew, since `film` is a new object and `post` isn't.
  const after = index([post, { ...film, done: true }, milk], [], []);
  expect(after.get('7')).toBe(before.get('7'));
  expect(after.get('8')?.[0]?.state).toBe('completed');
});
