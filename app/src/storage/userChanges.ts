import { parseOr, readText, writeText } from './storedText';
import { isSyncedKey, type SyncedStorageKey } from './syncKeys';

const META_KEY = 'nefo-sync-meta';

let isSyncWriting = false;

/**
 * Notes for every synced value when the user last changed it. Sync itself is loaded later, or in another
 * window, and decides by these times between two devices.
 */
export const stampUserChanges = () => listenToUserChanges(stampSyncMeta);

/** Calls back for each synced value that the user changes in this window. */
export function listenToUserChanges(onChange: (key: SyncedStorageKey) => void): () => void {
  const hear = ({ key, oldValue, newValue }: StorageEvent) => {
    // A default that a page stores has no other old text; a removed value has an empty new one.
    const isChange = !isSyncWriting && oldValue !== (newValue ?? '');
    if (isChange && isSyncedKey(key) && key !== META_KEY) onChange(key);
  };
  window.addEventListener('local-storage', hear);
  return () => window.removeEventListener('local-storage', hear);
}

export function listenToOtherWindows(onChange: (key: SyncedStorageKey) => void): () => void {
  const hear = ({ key, storageArea }: StorageEvent) => {
    if (storageArea === localStorage && isSyncedKey(key) && key !== META_KEY) onChange(key);
  };
  window.addEventListener('storage', hear);
  return () => window.removeEventListener('storage', hear);
}

/** Stores a value that came from another device. It doesn't count as a change by this one. */
export function writeSyncedText(key: string, text: string | null) {
  isSyncWriting = true;
  try {
    writeText(key, text);
  } finally {
    isSyncWriting = false;
  }
}

/**
 * To be called when part of a value was lost on this device. Its next sync then treats the device as one that
 * has never seen the account's data: it downloads everything before it sends anything, and what is missing
 * here does not count as deleted.
 */
export function forgetSynced(key: SyncedStorageKey) {
  writeText('nefo-sync-remote-updated-at', null);
  writeText(META_KEY, withTimes(readText(META_KEY), [key], 0));
}

function stampSyncMeta(key: SyncedStorageKey) {
  try {
    writeText(META_KEY, withNewTime(readText(META_KEY), key, Date.now()));
  } catch {
    // Without room for the time, the change itself is stored all the same.
  }
}

/** The time of a new change, which is later than the last one also where another device's clock is ahead. */
export function withNewTime(text: string | null, key: SyncedStorageKey, now: number) {
  const known = Number(Object(parseOr<unknown>(text, {}))[key]) || 0;
  return withTimes(text, [key], Math.max(now, known + 1));
}

export function withTimes(text: string | null, keys: readonly SyncedStorageKey[], now: number) {
  const times = Object.fromEntries(keys.map((key) => [key, now]));
  return JSON.stringify({ ...Object(parseOr<unknown>(text, {})), ...times });
}
