import { SYNCED_STORAGE_KEYS, type SyncedStorageKey } from '../../storage/syncKeys';

/** Knows under which keys something is still to be sent to the cloud. */
export function createChangeNotes(schedule: () => void) {
  const localDirtyRef = { current: false };
  const dirtyKeysRef = { current: new Set<SyncedStorageKey>() };
  /** The keys that other windows have changed and may have sent themselves, each with the number of its last change. */
  const pending = new Map<SyncedStorageKey, number>();
  let count = 0;

  return {
    localDirtyRef,
    dirtyKeysRef,
    pending: pending as ReadonlyMap<SyncedStorageKey, number>,
    markSyncKeyDirty,
    markForUpload,
    forgetKeys,

    /** From now on, other windows' changes are sent like those of this one. */
    promotePendingCrossTabKeys: () => pending.clear(),

    /** Forgets the keys in `copied`, which other windows have sent themselves, unless they have changed again since. */
    settlePending(copied: ReadonlyMap<SyncedStorageKey, number>, sent: ReadonlySet<string>) {
      for (const [key, number] of copied) {
        if (pending.get(key) !== number) continue;
        pending.delete(key);
        if (sent.has(key)) dirtyKeysRef.current.delete(key);
      }
      localDirtyRef.current = dirtyKeysRef.current.size > 0;
    },

    forgetChanges: () => forgetKeys(SYNCED_STORAGE_KEYS),
  };

  function markSyncKeyDirty(key: SyncedStorageKey, fromOtherWindow = false) {
    if (key === 'nefo-sync-meta') return;
    const isOwn = dirtyKeysRef.current.has(key) && !pending.has(key);
    markForUpload([key]);
    if (fromOtherWindow && !isOwn) pending.set(key, ++count);
  }

  function markForUpload(keys: Iterable<SyncedStorageKey>) {
    for (const key of keys) {
      if (key === 'nefo-sync-meta') continue;
      pending.delete(key);
      dirtyKeysRef.current.add(key);
      localDirtyRef.current = true;
    }
    if (localDirtyRef.current) schedule();
  }

  function forgetKeys(keys: Iterable<SyncedStorageKey>) {
    for (const key of keys) {
      pending.delete(key);
      dirtyKeysRef.current.delete(key);
    }
    localDirtyRef.current = dirtyKeysRef.current.size > 0;
  }
}
