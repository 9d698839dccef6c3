import { SYNCED_STORAGE_KEYS, type SyncedStorageKey } from '../../storage/syncKeys';
import { DELETED_IDS_KEY } from '../../storage/tombstones';
import { BOARD_KEY, BOARD_RECOVERY_KEY } from '../../utils/boardSync';
import { isRecord } from '../../utils/isRecord';
import type { PullStart } from './beginPull';
import type { SyncedValues } from './buildMergePlan';
import type { News } from './downloadNews';
import { findKeysToUpload } from './findKeysToUpload';
import type { SyncPullRequest } from './wireRecords';

/** The keys of which this device knows something that the cloud does not. */
export function findUnsentKeys(
  merged: SyncedValues,
  local: SyncedValues,
  { data, isPartial, partialKeys, request }: News,
  { last }: PullStart,
  changedMeanwhile: readonly SyncedStorageKey[],
): SyncedStorageKey[] {
  const isWhole = (key: SyncedStorageKey) =>
    !isPartial || (key in data && !partialKeys.includes(key));
  const known = SYNCED_STORAGE_KEYS.filter((key) => !isWhole(key)).map(
    (key) => [key, dropAsked(key, local[key], request)] as const,
  );
  const newer = findKeysToUpload(merged, data, Object.fromEntries(known));
  return SYNCED_STORAGE_KEYS.filter((key) => {
    if (key === 'nefo-sync-meta') return false;
    if (isWhole(key)) return newer.includes(key);
    // What was still to be sent after the last pull was not asked for in this one.
    const isPending = last?.manifest.pendingKeys.includes(key) || changedMeanwhile.includes(key);
    const isUnknownThere = !(key in data) && last?.changedKeys.includes(key);
    return newer.includes(key) || isPending || isUnknownThere;
  });
}

/** The cloud still has what it did not send, but for the records that were asked for in vain. */
function dropAsked(key: SyncedStorageKey, value: unknown, request: SyncPullRequest): unknown {
  const drop = (records: readonly unknown[], ids: readonly string[] = []) => {
    const asked = new Set(ids);
    return records.filter((record) => !isRecord(record) || !asked.has(String(record.id)));
  };
  const isBoard = key === BOARD_KEY || key === BOARD_RECOVERY_KEY;
  if (Array.isArray(value)) return drop(value, isBoard ? request.local_ids : request.item_ids[key]);
  if (key !== DELETED_IDS_KEY || !isRecord(value)) return value;
  const buckets = Object.entries(value).map(([list, ids]) => {
    const asked = new Set(request.item_ids[`deleted:${list}`]);
    return [list, Object.fromEntries(Object.entries(Object(ids)).filter(([id]) => !asked.has(id)))];
  });
  return Object.fromEntries(buckets);
}
