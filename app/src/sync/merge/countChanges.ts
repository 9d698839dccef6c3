/*
 * Counts how many records or fields differ between two snapshots of synced values, key by key, and
 * groups these counts for the user. The two values of a key are compared as lists, as objects or
 * as a whole; objects and lists with ids end in the same comparison of maps. Fields that every
 * write renews are ignored there at any depth, so a mere reordering gives zero. The resulting
 * counts feed both a total and a list of categories.
 */
import { isSyncedKey, SYNCED_KEYS, SYNCED_STORAGE_KEYS } from '../../storage/syncKeys';
import { isRecord } from '../../utils/isRecord';
import type { SyncedValues } from './buildMergePlan';
import { canonicalJson, isSameValue } from './canonicalJson';
import { COUNTED_SYNC_KEYS } from './syncKeyLists';

/** How many records differ, by the storage keys in which there are any. */
export type ChangeCounts = Record<string, number>;

/** Every write renews these fields, so a difference in them is not counted as a change. */
const SYNC_VOLATILE_FIELDS = new Set([
  'updatedAt',
  'order',
  'orderUpdatedAt',
  'updated_at',
  '_boardSync',
  '_edits',
  '_members',
]);

export function stripVolatileFields(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(stripVolatileFields);
  if (!isRecord(value)) return value;
  const kept = Object.entries(value).filter(([name]) => !SYNC_VOLATILE_FIELDS.has(name));
  return Object.fromEntries(kept.map(([name, member]) => [name, stripVolatileFields(member)]));
}

const toText = (value: unknown) => canonicalJson(stripVolatileFields(value));

/**
 * Entries are matched by id, so their places in the list don't matter. Once either list has an id,
 * entries without one are not counted, and of two entries with the same id the last one is
 * compared. Without any ids, lists that differ count as the length of the longer one.
 */
export function countArrayChanges(previous: unknown = [], next: unknown = []): number {
  const lists = [previous, next].map((list): unknown[] => (Array.isArray(list) ? list : []));
  const [before, now] = lists.map(
    (list) =>
      new Map(list.flatMap((entry) => (getId(entry) ? [[getId(entry), entry] as const] : []))),
  );
  if (before?.size || now?.size) return countDifferences(before, now);
  const isSame = toText(lists[0]) === toText(lists[1]);
  return isSame ? 0 : Math.max(1, ...lists.map(({ length }) => length));
}

const getId = (entry: unknown) => isRecord(entry) && entry.id;

export function countObjectChanges(previous: unknown = {}, next: unknown = {}): number {
  const [before, now] = [previous, next].map((value) => {
    const members = Object.entries(isRecord(value) ? value : {});
    return new Map(members.filter(([name]) => !SYNC_VOLATILE_FIELDS.has(name)));
  });
  return countDifferences(before, now);
}

type Parts = ReadonlyMap<unknown, unknown>;

function countDifferences(before: Parts = new Map(), now: Parts = new Map()): number {
  const names = new Set([...before.keys(), ...now.keys()]);
  // A record whose `order` went from 0 to 1 fails the quick comparison but has the same stripped
  // text, so it isn't counted. Without the `has` checks, a field added with the value null would
  // pass as unchanged, as a missing one is also written as null.
  return [...names].filter(
    (name) =>
      // Most records are the same, and this first comparison finds that out much faster.
      !isSameValue(before.get(name), now.get(name)) &&
      !(before.has(name) && now.has(name) && toText(before.get(name)) === toText(now.get(name))),
  ).length;
}

export function diffSyncSnapshots(
  previous: SyncedValues = {},
  next: SyncedValues = {},
): ChangeCounts {
  const counts = SYNCED_STORAGE_KEYS.filter((key) => key !== 'nefo-sync-meta').map((key) => {
    const [before, now] = [previous[key], next[key]];
    return [key, before === now ? 0 : countChanges(key, before, now)] as const;
  });
  return Object.fromEntries(counts.filter(([, count]) => count));
}

function countChanges(key: string, before: unknown, now: unknown): number {
  const values = [before, now];
  // Deletions are an object too, but they skip the count by fields, so that any number of them
  // gives 1. For other keys, one list or object is enough, as a missing side counts as empty.
  if (key !== 'nefo-deleted-ids') {
    if (values.some(Array.isArray)) return countArrayChanges(before, now);
    if (values.some(isRecord)) return countObjectChanges(before, now);
  }
  return Number(canonicalJson(before) !== canonicalJson(now));
}

/** The number that the user is told. */
export const sumCountedChanges = (counts: ChangeCounts): number =>
  COUNTED_SYNC_KEYS.reduce((sum, key) => sum + (counts[key] ?? 0), 0);

/** The headings under which changes are counted, in the order in which the user reads them. */
const CATEGORIES = ['board', 'brainDump', 'cycle', 'energyMenu', 'other'] as const;

export type ChangeCategory = { id: (typeof CATEGORIES)[number]; count: number };

export function summarizeChangeCategories(counts: ChangeCounts = {}): ChangeCategory[] {
  // Starting with each category at 0 fixes the order of the result, since a Map keeps the place of
  // a key that is set again.
  const sums = new Map(CATEGORIES.map((id) => [id, 0]));
  for (const [key, count] of Object.entries(counts)) {
    const id = (isSyncedKey(key) && SYNCED_KEYS[key].countedAs) || 'other';
    sums.set(id, (sums.get(id) ?? 0) + count);
  }
  return [...sums].map(([id, count]) => ({ id, count })).filter(({ count }) => count > 0);
}
