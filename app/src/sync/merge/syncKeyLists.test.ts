/*
 * Checks that the four merge lists together cover every synced storage key except
 * `nefo-sync-meta`, so a key added without a way to merge it fails here.
 */
import { expect, test } from 'vitest';
import { SYNCED_STORAGE_KEYS } from '../../storage/syncKeys';
import {
  CUSTOM_MERGED_SYNC_KEYS,
  ITEM_MERGED_SYNC_KEYS,
  SCALAR_SYNC_KEYS,
  UNION_MERGED_SYNC_KEYS,
} from './syncKeyLists';

test('every synced key stands in a list that a merge goes through', () => {
  const merged = new Set([
    ...ITEM_MERGED_SYNC_KEYS,
    ...UNION_MERGED_SYNC_KEYS,
    ...CUSTOM_MERGED_SYNC_KEYS,
    ...SCALAR_SYNC_KEYS,
  ]);
  expect(SYNCED_STORAGE_KEYS.filter((key) => !merged.has(key))).toEqual(['nefo-sync-meta']);
});
