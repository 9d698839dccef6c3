import { toStoredEntries } from '../../records/read/readList';
import { SYNCED_STORAGE_KEYS, type SyncedStorageKey } from '../../storage/syncKeys';
import { DELETED_IDS_KEY } from '../../storage/tombstones';
import { isRecord } from '../../utils/isRecord';
import type { SyncedValues } from '../merge/buildMergePlan';
import { canonicalJson, isSameValue } from '../merge/canonicalJson';
import { listMarks } from '../merge/mergeTombstones';

/**
 * The keys of which the merge knows more than the cloud: a record, a field or a deletion that is
 * missing there, or is older. Where the cloud sent only what had changed, it still has the `known` rest.
 */
export function findKeysToUpload(
  merged: SyncedValues,
  remote: SyncedValues,
  known: SyncedValues = {},
): SyncedStorageKey[] {
  return SYNCED_STORAGE_KEYS.filter((key) => {
    if (key === 'nefo-sync-meta' || !(key in merged)) return false;
    const parts = toParts(key, merged[key]);
    const there = new Map([...toParts(key, known[key]), ...toParts(key, remote[key])]);
    return (
      [...parts].some(([name, part]) => !isSameValue(part, there.get(name))) ||
      [...there.keys()].some((name) => !parts.has(name))
    );
  });
}

/** What is merged by itself: each record of a list, each mark of a deletion, or else all of a value. */
function toParts(key: SyncedStorageKey, value: unknown): Map<unknown, unknown> {
  if (Array.isArray(value)) {
    const entries = toStoredEntries(value);
    return new Map(entries.map((entry) => [getName(entry), entry]));
  }
  if (key !== DELETED_IDS_KEY) return new Map(value == null ? [] : [['', value]]);
  return new Map(listMarks(isRecord(value) ? value : {}));
}

/** Bare texts, and records of older versions without an id, are known by what they say. */
const getName = (entry: unknown) => (isRecord(entry) && entry.id) || canonicalJson(entry);
