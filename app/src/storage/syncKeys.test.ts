import { expect, test } from 'vitest';
import {
  COUNTED_SYNC_KEYS,
  CUSTOM_MERGED_SYNC_KEYS,
  ITEM_MERGED_SYNC_KEYS,
  isSyncInternalKey,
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

test.each([
  ['nefo-sync-owner', true],
  ['nefo-sync-state:user-1', true],
  ['nefo-vault-key', true],
  [null, true],
  // It says how new the data is, and goes where the data goes.
  ['nefo-sync-remote-updated-at', false],
])('whether sync keeps %s to this device: %s', (key, isInternal) => {
  expect(isSyncInternalKey(key)).toBe(isInternal);
});
