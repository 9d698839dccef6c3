/*
 * Checks that a task moving into the archive gets notes on its changes only if the device has an
 * account or waits for one. The storage keys of each case decide that.
 */
import { expect, test } from 'vitest';
import type { Task } from '../records/task/task';
import { stampEdits } from './stampEdits';

/**
 * Two different times, so that a changed field can be told from the rest.
 */
const [made, finished] = ['2026-09-18T08:00:00.000Z', '2026-09-18T08:24:00.000Z'] as const;
const task: Task = { id: 1, text: 'Tea', done: false, updatedAt: made };

test.each([
  ['nobody has signed in', false, {}],
  ['a backup was imported without an account', false, { 'nefo-sync-paused': 'true' }],
  ['the device belongs to an account', true, { 'nefo-sync-owner': 'mina' }],
  ['an import waits for the account', true, { 'nefo-remember-me': 'false' }],
])(
  'when %s, a task that moves to another list notes what was changed: %s',
  (_when, isNoted, keys) => {
    // The former record is only in the main list, so it must be found there.
    Object.assign(localStorage, keys, { 'nefo-tasks': JSON.stringify([task]) });
    const archived = { ...task, done: true, archivedAt: finished, updatedAt: finished };
    const at = Date.parse(finished);
    // `rest` keeps the time of the former record; the tick and the move count from the finish.
    const _edits = { at, rest: Date.parse(made), fields: { done: at, home: at } };
    expect(stampEdits('nefo-archived-tasks', [], [archived])).toEqual([
      isNoted ? { ...archived, _edits } : archived,
    ]);
  },
);
