import { isCycleDefault } from '../../records/cycle/cycleSettings';
import { readStored } from '../../records/read/readStored';
import { findKeysMergedAs, type SyncedStorageKey } from '../../storage/syncKeys';
import { DELETED_IDS_KEY, type TombstoneMap } from '../../storage/tombstones';
import { mergePartitionLists, type StoredTabList } from '../../utils/boardSync';
import { isRecord } from '../../utils/isRecord';
import { toTime } from '../../utils/toTime';
import { buildMergePlan, type SyncedValues, type SyncMeta } from './buildMergePlan';
import { canonicalJson, compareTexts } from './canonicalJson';
import { mergeTombstones } from './mergeTombstones';

/**
 * What two devices make of all their data. A key that is null was removed on the device that changed
 * it last; one that is missing has nothing to be stored.
 */
export function mergeSyncedValues(
  local: SyncedValues,
  remote: SyncedValues,
  partial = false,
): SyncedValues {
  const localMeta = readMeta(local);
  const remoteMeta = readMeta(remote);
  const tombstones = mergeTombstones(readTombstones(local), readTombstones(remote));
  const plan = buildMergePlan(local, remote, tombstones, localMeta, remoteMeta, partial);
  const merged: (readonly [SyncedStorageKey, unknown])[] = [
    ...plan.map(({ key, merged }) => [key, merged] as const),
  ];
  // No other device may bring a task back to a list that it has left.
  const marks = mergeTombstones(
    tombstones,
    Object.fromEntries(plan.map(({ key, left = {} }) => [key, left])),
  );
  const isSent = (key: SyncedStorageKey) =>
    !(partial && !(key in remote)) && (key in local || key in remote);

  for (const key of TAB_LIST_KEYS) {
    if (!isSent(key)) continue;
    const [ours, theirs] = [local[key] ?? null, remote[key] ?? null];
    const order = (remoteMeta[key] ?? 0) - (localMeta[key] ?? 0);
    const isRemoved = order > 0 ? theirs === null : order < 0 && ours === null;
    merged.push([key, isRemoved ? null : mergeTabLists(key, ours, theirs)]);
  }
  for (const key of SETTING_KEYS) {
    if (!isSent(key)) continue;
    const ours = readSetting(key, local[key], localMeta[key]);
    const theirs = readSetting(key, remote[key], remoteMeta[key]);
    merged.push([key, compareSettings(theirs, ours) > 0 ? theirs.value : ours.value]);
  }
  if (Object.keys(marks).length) merged.push([DELETED_IDS_KEY, marks]);
  merged.push(['nefo-sync-meta', mergeSyncMeta(localMeta, remoteMeta)]);
  return Object.fromEntries(merged);
}

function mergeSyncMeta(local: SyncMeta, remote: SyncMeta): SyncMeta {
  const times = new Map(Object.entries(local));
  for (const [key, time] of Object.entries(remote)) {
    times.set(key, Math.max(time, times.get(key) ?? 0));
  }
  return Object.fromEntries(times);
}

const TAB_LIST_KEYS = findKeysMergedAs('tabs');

/** Values that are changed as a whole. */
const SETTING_KEYS = findKeysMergedAs('settings', 'setting');

const readTombstones = (values: SyncedValues) =>
  readStored<TombstoneMap>(DELETED_IDS_KEY, values[DELETED_IDS_KEY], {});

function readMeta(values: SyncedValues): SyncMeta {
  const times = Object.entries(readStored<object>('nefo-sync-meta', values['nefo-sync-meta'], {}));
  return Object.fromEntries(times.filter(([, time]) => typeof time === 'number'));
}

/** Two lists of bare names have no times that could decide between them, so both lists' tabs stay. */
function mergeTabLists(key: SyncedStorageKey, local: unknown, remote: unknown) {
  const [ours, theirs] = [local, remote].map((stored) => {
    const list = readStored<StoredTabList | null>(key, stored, null);
    if (!list) return null;
    return Array.isArray(list) ? { tabs: list, _members: {} } : { _members: {}, ...list };
  });
  return mergePartitionLists(ours ?? theirs, theirs ?? ours) ?? null;
}

type Setting = { value: unknown; changedAt: number };

/** A default or unreadable value counts as never changed, so that it replaces no choice of another device. */
function readSetting(key: SyncedStorageKey, stored: unknown, changedAt = 0): Setting {
  const value = stored ?? null;
  const isUnreadable = value !== null && readStored<unknown>(key, value, undefined) === undefined;
  if (isUnreadable || (key === 'nefo-cycle' && value !== null && isCycleDefault(value))) {
    return { value, changedAt: 0 };
  }
  const updatedAt = isRecord(value) ? toTime(value.updatedAt) : 0;
  return { value, changedAt: updatedAt || changedAt };
}

function compareSettings(left: Setting, right: Setting): number {
  return (
    left.changedAt - right.changedAt ||
    Number(left.value !== null) - Number(right.value !== null) ||
    compareTexts(canonicalJson(left.value), canonicalJson(right.value))
  );
}
