/*
 * Reads the synced keys as raw texts and keeps them by position, so a list of texts only makes
 * sense together with SYNCED_STORAGE_KEYS. Lookup and comparison both rely on that shared order.
 * It also keeps the manifest of the last pull, which counts only for the user it was stored for.
 */
import { SYNCED_STORAGE_KEYS, type SyncedStorageKey } from '../../storage/syncKeys';
import type { SyncedValues } from '../merge/buildMergePlan';
import { parseStoredJson } from './buildSyncPatch';
import type { SyncStorage } from './syncTypes';
import type { SyncDeltaManifest } from './wireRecords';

const MANIFEST_KEY = 'nefo-sync-delta-manifest';

type StorageReader = { getItem: (key: string) => string | null };

/** The stored texts in the order of the registry. */
export type SyncedTexts = readonly (string | null)[];

export const readSyncedRawValues = (storage: StorageReader): SyncedTexts =>
  SYNCED_STORAGE_KEYS.map((key) => storage.getItem(key));

export const textOf = (texts: SyncedTexts, key: SyncedStorageKey): string | null =>
  texts[SYNCED_STORAGE_KEYS.indexOf(key)] ?? null;

/**
 * Compares the raw texts, so the same value written with its members in another order counts as
 * changed.
 */
export const findChangedKeys = (before: SyncedTexts, now: SyncedTexts): SyncedStorageKey[] =>
  SYNCED_STORAGE_KEYS.filter((_, index) => before[index] !== now[index]);

export const readSyncSnapshot = (storage: StorageReader): string =>
  JSON.stringify(readSyncedRawValues(storage));

export function buildLocalDataSnapshot(storage: StorageReader): SyncedValues {
  const values = SYNCED_STORAGE_KEYS.map(
    (key) => [key, parseStoredJson(key, storage.getItem(key))] as const,
  );
  // Missing, damaged and stored null values all parse to null and are left out, so a key in the
  // result has a usable value.
  return Object.fromEntries(values.filter(([, value]) => value !== null));
}

/** What is known of the cloud since this user's last pull. */
export function readDeltaManifest(
  storage: StorageReader,
  userId: string,
): SyncDeltaManifest | null {
  const text = storage.getItem(MANIFEST_KEY);
  const manifest = parseStoredJson(MANIFEST_KEY, text) as SyncDeltaManifest | null;
  // Null makes the caller start without any knowledge of the cloud.
  return manifest?.userId === userId ? manifest : null;
}

export function storeDeltaManifest(
  storage: Pick<SyncStorage, 'setItem' | 'removeItem'>,
  manifest: SyncDeltaManifest,
) {
  try {
    storage.setItem(MANIFEST_KEY, JSON.stringify(manifest));
  } catch {
    // Without room for this note, the next pull asks for everything.
    storage.removeItem(MANIFEST_KEY);
  }
}
