/*
 * Pins which differences between two snapshots of synced values count as changes, and how such
 * counts are then summed up for the user. A table feeds pairs of snapshots to the diff, and a
 * separate test feeds hand-made counts to the two functions that sum them.
 */
import { expect, test } from 'vitest';
import type { SyncedValues } from './buildMergePlan';
import { diffSyncSnapshots, sumCountedChanges, summarizeChangeCategories } from './countChanges';

const tea = { id: 1, text: 'Tea', order: 0, updatedAt: 'a' };

// The second row gives 3 for the new text of 1, the lost 2 and the added 3. Bare texts have no
// ids, so the length of the longer list counts: 1 against 2 gives 2.
test.each<[string, SyncedValues, SyncedValues, Record<string, number>]>([
  [
    'a new place and a new time',
    { 'nefo-tasks': [tea, { id: 2 }], 'nefo-pasteboard': [{ id: 1, _boardSync: 1 }] },
    {
      'nefo-tasks': [{ id: 2 }, { ...tea, order: 1, updatedAt: 'b' }],
      'nefo-pasteboard': [{ id: 1 }],
    },
    {},
  ],
  [
    'an added, a deleted and a changed record',
    { 'nefo-tasks': [tea, { id: 2 }] },
    { 'nefo-tasks': [{ ...tea, text: 'Coffee' }, { id: 3 }] },
    { 'nefo-tasks': 3 },
  ],
  [
    'bare texts',
    { 'nefo-recent-archive-searches': ['a'] },
    { 'nefo-recent-archive-searches': ['b', 'c'] },
    { 'nefo-recent-archive-searches': 2 },
  ],
  [
    'the fields of a setting',
    { 'nefo-cycle': { cycleLength: 28, hasPMS: true, updatedAt: 'a' } },
    { 'nefo-cycle': { cycleLength: 30, periodLength: 5, updatedAt: 'b' } },
    { 'nefo-cycle': 3 },
  ],
  [
    'a choice, and deletions as one',
    { 'nefo-brain-solo-mode': true },
    { 'nefo-deleted-ids': { 'nefo-tasks': { 1: 'a', 2: 'a' } } },
    { 'nefo-brain-solo-mode': 1, 'nefo-deleted-ids': 1 },
  ],
])('counts %s', (_change, before, now, counts) => {
  expect(diffSyncSnapshots(before, now)).toEqual(counts);
});

test('the user is told of content, under the names of its modules', () => {
  const counts = {
    'nefo-layout': 4,
    'nefo-tasks': 2,
    'nefo-archived-tasks': 1,
    'nefo-pasteboard': 1,
  };
  // This is 2 + 1 + 1, as the 4 changes of `nefo-layout` are left out of the total and appear only
  // under `other`.
  expect(sumCountedChanges(counts)).toBe(4);
  expect(summarizeChangeCategories(counts)).toEqual([
    { id: 'board', count: 1 },
    { id: 'brainDump', count: 3 },
    { id: 'other', count: 4 },
  ]);
  expect(summarizeChangeCategories({})).toEqual([]);
});
