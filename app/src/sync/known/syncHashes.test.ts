/*
 * Follows hashes from canonical text to pull request: records are hashed one by one, compared with
 * the stored hashes, and only what differs is asked for. It also checks how the cloud's answer
 * updates the stored manifest.
 */
import { expect, test } from 'vitest';
import { canonicalJson } from '../merge/canonicalJson';
import { applyDeltaHashes } from '../receive/applyDeltaHashes';
import { findLocalBoardIds, findRepairIds, pruneHashes } from './pullRequest';
import { computeBoardDetails, computeItemHashes, diffItemHashes, sha256Hex } from './syncHashes';
import type { SyncHashManifest, SyncPullResult } from './wireRecords';

/**
 * Keeps the hashed text readable in the expected values.
 */
const hashText = async (text: string) => `#${text}`;
/**
 * The texts stand in the order of BOARD_KEYS: cards, recovery, deletions. Each is JSON inside the
 * outer JSON, as in storage.
 */
const snapshot = (board: unknown, recovery: unknown = []) =>
  JSON.stringify([JSON.stringify(board), JSON.stringify(recovery), null]);

test('a canonical text does not depend on who wrote it', async () => {
  // Names are sorted as text, so "10" comes before "2", though an object lists 2 first. Undefined
  // members vanish, null stays, and `__proto__: null` sets the prototype instead of adding a
  // member.
  const text = canonicalJson({ b: [{ d: undefined, c: null }], 2: 'é', 10: 1, __proto__: null });
  expect(text).toBe('{"10":1,"2":"é","b":[{"c":null}]}');
  expect(await sha256Hex('é')).toBe(
    '4a99557e4033c3539de2eb65472017cad5f9557f7a0625a09f1c3f6e2ba69c4c',
  );
  // 20,000 nested lists would overflow the stack of a plain recursive function.
  const deep = JSON.parse('['.repeat(2e4) + ']'.repeat(2e4));
  expect(canonicalJson(deep)).toHaveLength(4e4);
});

test.each<[string, SyncPullResult | null, SyncHashManifest | undefined, SyncHashManifest | null]>([
  ['nothing', null, { a: 1 }, null],
  ['neither an old nor a new one', { exists: true }, undefined, null],
  ['a whole one', { exists: true, hashes: { b: 2 } }, { a: 1 }, { b: 2 }],
  [
    'what changed',
    { exists: true, hashes: { b: 2 }, hashes_partial: true },
    { a: 1 },
    { a: 1, b: 2 },
  ],
  [
    'edits of its members',
    { exists: true, hash_deltas: { a: { set: { y: 2 }, remove: ['x'] }, b: { set: { z: 3 } } } },
    { a: { x: 1 } },
    { a: { y: 2 }, b: { z: 3 } },
  ],
  [
    'edits of the former records, whatever else came',
    {
      exists: true,
      hashes: { __items_v2: {} },
      item_indexes: { 'nefo-tasks': { set: { 2: 'b' }, remove: ['1'] } },
      removed_indexes: ['nefo-archived-tasks'],
    },
    { __items_v2: { 'nefo-tasks': { 1: 'a', 3: 'c' }, 'nefo-archived-tasks': {} } },
    { __items_v2: { 'nefo-tasks': { 2: 'b', 3: 'c' } } },
  ],
])('a manifest after %s', (_case, result, previous, manifest) => {
  expect(applyDeltaHashes(result, previous)).toEqual(manifest);
});

test('the records that changed are found by their hashes', async () => {
  const deleted = { 'nefo-deleted-ids': { 'nefo-tasks': { 9: 'then' } } };
  const before = await computeItemHashes(
    {
      'nefo-tasks': [{ id: 1 }, { id: 2 }],
      'nefo-archived-tasks': [{ id: 1 }, { id: '1' }],
      ...deleted,
    },
    {},
    hashText,
  );
  // The archived list has no hashes, since the ids 1 and '1' are the same as text and its records
  // cannot be told apart.
  expect(before).toEqual({
    'nefo-tasks': { 1: '#{"id":1}', 2: '#{"id":2}' },
    'deleted:nefo-tasks': { 9: '#"then"' },
  });
  // The deletions are not passed in again. Their hashes come from `previous` because the key is
  // named as unchanged.
  const now = await computeItemHashes(
    { 'nefo-tasks': [{ id: 2, text: 'Tea' }, { id: 3 }] },
    { previous: before, unchangedKeys: ['nefo-deleted-ids'] },
    hashText,
  );
  // Record 2 was edited, 3 is new and 1 is gone.
  expect(diffItemHashes(now, before)).toEqual({ 'nefo-tasks': ['2', '3', '1'] });
});

test('cards are asked for one by one, unless they stand in another order', async () => {
  const detailsOf = async (...lists: [unknown, unknown?]) =>
    (await computeBoardDetails(snapshot(...lists), hashText)) ?? expect.unreachable();
  const stored = await detailsOf([{ id: 1 }, { id: 2 }], [{ id: 5 }]);
  const edited = await detailsOf([{ id: 3 }, { id: 1 }, { id: 2, pinned: true }]);
  // Cards 1 and 2 keep their order, so the new card 3 does not count as a reordering. Card 2 was
  // edited, and 5 has left the recovery list.
  expect(findLocalBoardIds(edited, stored)).toEqual(['3', '2', '5']);
  expect(findLocalBoardIds(await detailsOf([{ id: 2 }, { id: 1 }]), stored)).toBeNull();
  // Duplicate or empty ids, an entry that is no record, and a value that is no list each rule out
  // asking card by card.
  for (const damaged of [[{ id: 1 }, { id: '1' }], [{ id: '' }], [null], {}]) {
    expect(await computeBoardDetails(snapshot(damaged), hashText)).toBeNull();
  }
  expect(await computeBoardDetails(snapshot([]), async () => null)).toBeNull();
});

test('a pull asks for what changed here, and for one title', () => {
  const hashes = {
    'nefo-tasks': 'a',
    'nefo-pasteboard': 'b',
    'nefo-cycle': 'c',
    __deleted_buckets_v1: 'd',
    __board_missing_titles_v1: ['2', '3', '4'],
  };
  // The cards keep their hash although they changed. The changed deletions also drop the hash of
  // their buckets.
  expect(pruneHashes(hashes, ['nefo-tasks', 'nefo-pasteboard', 'nefo-deleted-ids'])).toEqual({
    'nefo-pasteboard': 'b',
    'nefo-cycle': 'c',
    __board_missing_titles_v1: ['2', '3', '4'],
  });
  const link = (id: number) => ({
    id,
    type: 'text' as const,
    content: `Read https://tea.example/${id}`,
  });
  const cache = {
    'https://tea.example/3': { title: 'Green' },
    'https://tea.example/4': { title: 'Black' },
  };
  // Card 1 is not missing a title, 2 has none in the cache, and 4 has to wait because one pull
  // repairs one card.
  expect(findRepairIds(hashes, [1, 2, 3, 4].map(link), cache)).toEqual(['3']);
});
