import { expect, test } from 'vitest';
import type { Task } from '../records/task/task';
import { stampEdits } from './stampEdits';

const [made, finished] = ['2026-09-18T08:00:00.000Z', '2026-09-18T08:24:00.000Z'] as const;
const task: Task = { id: 1, text: 'Tea', done: false, updatedAt: made };

test('a task that moves to another list notes which fields were changed, but only if there is an account', () => {
  localStorage.setItem('nefo-tasks', JSON.stringify([task]));
  const archived = { ...task, done: true, archivedAt: finished, updatedAt: finished };
  const store = () => stampEdits('nefo-archived-tasks', [], [archived]);
  expect(store()).toEqual([archived]);

  localStorage.setItem('nefo-sync-owner', 'mina');
  const at = Date.parse(finished);
  const _edits = { at, rest: Date.parse(made), fields: { done: at, home: at } };
  expect(store()).toEqual([{ ...archived, _edits }]);
});
