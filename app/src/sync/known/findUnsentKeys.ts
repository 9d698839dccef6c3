import { SYNCED_STORAGE_KEYS, type SyncedStorageKey } from '../../storage/syncKeys';
import { DELETED_IDS_KEY } from '../../storage/tombstones';
import { isRecord } from '../../utils/isRecord';
import type { SyncedValues } from '../merge/buildMergePlan';
import { isSameValue } from '../merge/canonicalJson';
import type { PullStart } from '../receive/beginPull';
import type { News } from '../receive/downloadNews';
import { findKeysToUpload } from './findKeysToUpload';
import { asksForAll, listAskedIds } from './pullRequest';

/** The keys of which this device knows something that the cloud does not. */
export function findUnsentKeys(
  merged: SyncedValues,
  local: SyncedValues,
  news: News,
  { last }: PullStart,
  changedMeanwhile: readonly SyncedStorageKey[],
): SyncedStorageKey[] {
  const { data, isPartial } = news;
  const known = SYNCED_STORAGE_KEYS.filter((key) => !isWhole(key, news)).map(
    (key) => [key, dropUnsure(key, local[key], news)] as const,
  );
  const newer = findKeysToUpload(merged, data, Object.fromEntries(known));
  return SYNCED_STORAGE_KEYS.filter((key) => {
    if (key === 'nefo-sync-meta') return false;
    if (!isPartial || (key in data && isWhole(key, news))) return newer.includes(key);
    // This pull did not ask for keys that still had to be sent after the last one.
    const isPending = last?.manifest.pendingKeys.includes(key) || changedMeanwhile.includes(key);
    const isChanged = key in merged && !isSameValue(merged[key], local[key]);
    const isUnknownThere = !(key in data) && (isChanged || last?.changedKeys.includes(key));
    return newer.includes(key) || isPending || isUnknownThere;
  });
}

/** Whether the cloud has nothing of it but what it sent, and nothing at all where it sent none. */
export function isWhole(
  key: SyncedStorageKey,
  { data, request, isPartial, partialKeys }: News,
): boolean {
  if (!isPartial) return true;
  return key in data ? !partialKeys.includes(key) : asksForAll(key, request);
}

/** The cloud still has all else that it did not send. */
function dropUnsure(key: SyncedStorageKey, value: unknown, news: News): unknown {
  const unsure = new Set(findUnsureIds(key, news));
  if (Array.isArray(value)) {
    return value.filter((record) => !isRecord(record) || !unsure.has(String(record.id)));
  }
  if (key !== DELETED_IDS_KEY || !isRecord(value)) return value;
  const lists = Object.entries(value).map(([list, ids]) => {
    const marks = Object.entries(Object(ids)).filter(([id]) => !unsure.has(`${list} ${id}`));
    return [list, Object.fromEntries(marks)];
  });
  return Object.fromEntries(lists);
}

/** Records that the cloud was asked for and may not have, and those that it has just deleted. */
export function findUnsureIds(key: SyncedStorageKey, { data, request }: News): string[] {
  const asked = listAskedIds(key, request);
  if (key === DELETED_IDS_KEY) return asked;
  const { [key]: deleted } = Object(data[DELETED_IDS_KEY]);
  return [...asked, ...Object.keys(Object(deleted))];
}
