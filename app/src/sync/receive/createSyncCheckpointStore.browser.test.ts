/*
 * Runs the checkpoint store on the browser's own IndexedDB, where two stores stand for two windows
 * that share one database.
 */
import { expect, test } from 'vitest';
import { createSyncCheckpointStore } from './createSyncCheckpointStore';

test('a stored download outlives its window, and the user may clear it at any time', async () => {
  const [here, there] = [createSyncCheckpointStore(), createSyncCheckpointStore()];
  await here.set('me', { chunks: ['milk'] });
  expect(await there.get('me')).toEqual({ chunks: ['milk'] });
  await expect(here.set('me', () => {})).rejects.toThrow('could not be cloned');

  await new Promise((resolve, reject) => {
    const request = indexedDB.deleteDatabase('tavrin-sync-downloads');
    request.onsuccess = resolve;
    // A connection that stays open blocks the deletion, so this passes only if both stores let go
    // of theirs.
    request.onblocked = reject;
  });
  expect(await here.get('me')).toBeUndefined();
  await there.set('me', 1);
  await here.delete('me');
  expect(await there.get('me')).toBeUndefined();
});
