/*
 * Reads the synced keys from storage, as raw texts for comparing or as parsed values. The raw
 * texts carry no keys: each is known only by its position in SYNCED_STORAGE_KEYS, so lookups and
 * comparisons need arrays made in that same order.
 */
import { SYNCED_STORAGE_KEYS, type SyncedStorageKey } from '../../storage/syncKeys';
import type { SyncedValues } from './buildMergePlan';
import { parseStoredJson } from './buildSyncPatch';
import type { SyncDeltaManifest } from './wireRecords';

type StorageReader = { getItem: (key: string) => string | null };

/** The stored texts in the order of the registry. */
export type SyncedTexts = readonly (string | null)[];

export const readSyncedRawValues = (storage: StorageReader): SyncedTexts =>
  SYNCED_STORAGE_KEYS.map((key) => storage.getItem(key));

export const textOf = (texts: SyncedTexts, key: SyncedStorageKey): string | null =>
  texts[SYNCED_STORAGE_KEYS.indexOf(key)] ?? null;

/**
 * Compares texts, not meaning: the same JSON with its fields in another order counts as changed.
 */
export const findChangedKeys = (before: SyncedTexts, now: SyncedTexts): SyncedStorageKey[] =>
  SYNCED_STORAGE_KEYS.filter((_, index) => before[index] !== now[index]);

export const readSyncSnapshot = (storage: StorageReader): string =>
  JSON.stringify(readSyncedRawValues(storage));

export function buildLocalDataSnapshot(storage: StorageReader): SyncedValues {
  const values = SYNCED_STORAGE_KEYS.map(
    (key) => [key, parseStoredJson(key, storage.getItem(key))] as const,
  );
  // Only null is dropped; false, 0 and empty lists stay in the result.
  return Object.fromEntries(values.filter(([, value]) => value !== null));
}

/** What is known of the cloud since this user's last pull. */
export function readDeltaManifest(
  storage: StorageReader,
  userId: string,
): SyncDeltaManifest | null {
  const key = 'nefo-sync-delta-manifest';
  const manifest = parseStoredJson(key, storage.getItem(key)) as SyncDeltaManifest | null;
  // What another user's pull left behind counts as nothing known.
  return manifest?.userId === userId ? manifest : null;
}
