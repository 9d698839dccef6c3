import { SYNCED_STORAGE_KEYS, type SyncedStorageKey } from '../../storage/syncKeys';
import { DELETED_IDS_KEY } from '../../storage/tombstones';
import { isRecord } from '../../utils/isRecord';
import { listMarks } from '../merge/mergeTombstones';
import type { PullStart } from '../receive/beginPull';
import { COMPACT_SYNC_KEYS } from '../receive/compactStrings';
import type { News } from '../receive/downloadNews';
import { parseStoredJson } from './buildSyncPatch';
import { findUnsureIds, isWhole } from './findUnsentKeys';
import { type SyncedTexts, textOf } from './readSynced';
import { listEntries } from './syncHashes';

/** The records of a long list by their ids, or the marks of deletions by their list and id. */
export type Records = ReadonlyMap<string, unknown>;

/** Null for what travels only as a whole, as a list whose records cannot be told apart. */
export function toRecords(key: SyncedStorageKey, value: unknown): Records | null {
  if (key === DELETED_IDS_KEY) return isRecord(value) ? new Map(listMarks(value)) : null;
  const entries = COMPACT_SYNC_KEYS.some((one) => one === key) ? listEntries(value) : null;
  return entries && new Map(entries);
}

/** What this window knows of the cloud's copy, so that an edit sends its record and not the whole list. */
export function createCloudCopy() {
  /** A text where the cloud has the same as this device. */
  const copies = new Map<SyncedStorageKey, string | null | Records>();
  let version: string | null = null;

  return {
    isOf: (seen: string | null) => seen !== null && seen === version,

    /** Null where the cloud may have anything. */
    getRecords(key: SyncedStorageKey, seen: string | null): Records | null {
      const copy = seen === version ? copies.get(key) : undefined;
      if (copy === undefined) return null;
      if (typeof copy === 'string') return toRecords(key, parseStoredJson(key, copy));
      return copy ?? new Map();
    },

    hasAll: (texts: SyncedTexts) =>
      SYNCED_STORAGE_KEYS.every(
        (key) => key === 'nefo-sync-meta' || copies.get(key) === textOf(texts, key),
      ),

    /** The cloud has these now. What is known of all else holds if it was known of the version before. */
    noteTexts(
      keys: readonly SyncedStorageKey[],
      texts: SyncedTexts,
      next: string | null,
      seen?: string,
    ) {
      if (seen !== version) copies.clear();
      version = next;
      for (const key of keys) copies.set(key, textOf(texts, key));
    },

    /** Called when the cloud has stored some of the records that are to be sent. */
    noteRecords(sent: ReadonlyMap<SyncedStorageKey, Records>, next: string, seen: string) {
      const isKnown = seen === version;
      for (const [key, records] of sent) {
        const known = isKnown && this.getRecords(key, seen);
        if (known) copies.set(key, new Map([...known, ...records]));
      }
      if (!isKnown) copies.clear();
      version = next;
    },

    /** After a merge. The cloud still lacks something of the unsent keys. */
    noteNews(
      news: News,
      start: PullStart,
      texts: SyncedTexts,
      unsentKeys: readonly SyncedStorageKey[],
    ) {
      for (const key of SYNCED_STORAGE_KEYS) {
        const copy = unsentKeys.includes(key) ? findRecords(key, news, start) : textOf(texts, key);
        if (copy === undefined) copies.delete(key);
        else copies.set(key, copy);
      }
      version = news.version;
    },
  };
}

/** The records that the cloud has in a list, or undefined if this device can't know them all. */
function findRecords(key: SyncedStorageKey, news: News, start: PullStart): Records | undefined {
  const { [key]: value } = news.data;
  const sent = value == null ? new Map() : toRecords(key, value);
  if (!sent || isWhole(key, news)) return sent ?? undefined;
  const known = toRecords(key, start.parseTexts(start.texts, [key])[key]);
  if (!known || start.last?.manifest.pendingKeys.includes(key)) return undefined;
  // The cloud may have these or not. They are sent or removed once more, which is right in both cases.
  const unsure = findUnsureIds(key, news).map((id) => [id, undefined] as const);
  return new Map([...known, ...unsure, ...sent]);
}
