import { SYNCED_STORAGE_KEYS, type SyncedStorageKey } from '../../storage/syncKeys';

/** Knows what is still to be sent. The window that made a change has stamped it. */
export function createChangeNotes(schedule: () => void) {
  const localDirtyRef = { current: false };
  const dirtyKeysRef = { current: new Set<SyncedStorageKey>() };
  /** Other windows' changes, which these may have sent already, by the number of their last one. */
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

    /** The others have sent these themselves, unless they changed them again. */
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
