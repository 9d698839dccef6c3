import { expect, test } from 'vitest';
import { isSyncInternalKey } from './isSyncInternalKey';
import { SYNCED_STORAGE_KEYS } from './syncKeys';

test('a backup holds every synced key', () => {
  expect(SYNCED_STORAGE_KEYS.filter(isSyncInternalKey)).toEqual([]);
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
