/*
 * Compares the groups of keys by merge rule with the list of all synced keys. The time notes are
 * added by hand, so a key that no group picks up makes the two sorted lists differ.
 */
import { expect, test } from 'vitest';
import { isSyncInternalKey } from './isSyncInternalKey';
import {
  COUNTED_SYNC_KEYS,
  CUSTOM_MERGED_SYNC_KEYS,
  ITEM_MERGED_SYNC_KEYS,
  SCALAR_SYNC_KEYS,
  SYNCED_STORAGE_KEYS,
  UNION_MERGED_SYNC_KEYS,
} from './syncKeys';

test('every synced key has a rule for merging, and a backup holds it', () => {
  const merged = new Set<string>([
    ...ITEM_MERGED_SYNC_KEYS,
    ...UNION_MERGED_SYNC_KEYS,
    ...CUSTOM_MERGED_SYNC_KEYS,
    ...SCALAR_SYNC_KEYS,
    'nefo-sync-meta',
  ]);
  expect([...merged].toSorted()).toEqual(SYNCED_STORAGE_KEYS.toSorted());
  expect(SYNCED_STORAGE_KEYS.filter(isSyncInternalKey)).toEqual([]);
  expect(COUNTED_SYNC_KEYS.filter((key) => !merged.has(key))).toEqual([]);
});
