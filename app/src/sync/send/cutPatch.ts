import type { SyncedStorageKey } from '../../storage/syncKeys';
import { DELETED_IDS_KEY } from '../../storage/tombstones';
import { letPageWork } from '../../utils/letPageWork';
import { type Records, toRecords } from '../known/cloudCopy';
import type { PatchRequest, SyncPatch } from '../known/wireRecords';
import { isSameValue } from '../merge/canonicalJson';

/** What one request sends. */
export type PatchPart = {
  /** Values that take the place of the cloud's. */
  whole: SyncPatch;
  /** New and changed records of lists of which the cloud keeps the rest. */
  changes: Map<SyncedStorageKey, Map<string, unknown>>;
  gone: Record<string, readonly string[]>;
};

/** In characters. Much more would not get through a slow line in the time that a request has. */
const PART_LENGTH = 200_000;

type GetKnown = (key: SyncedStorageKey) => Records | null;
type Parts = [PatchPart, ...PatchPart[]];

/** Leaves out what the cloud has already, and cuts what is still long into several requests. */
export function cutPatch(patch: SyncPatch, getKnown: GetKnown, partLength = PART_LENGTH): Parts {
  const steps = cutInSteps(patch, getKnown, partLength);
  for (;;) {
    const { done, value } = steps.next();
    if (done) return value;
  }
}

/** The same with pauses, in which the page can react to the user. */
export async function cutLongPatch(patch: SyncPatch, getKnown: GetKnown): Promise<Parts> {
  const steps = cutInSteps(patch, getKnown, PART_LENGTH);
  for (;;) {
    const { done, value } = steps.next();
    if (done) return value;
    await letPageWork();
  }
}

function* cutInSteps(
  patch: SyncPatch,
  getKnown: GetKnown,
  partLength: number,
): Generator<undefined, Parts> {
  const whole: Record<string, unknown> = {};
  const first: PatchPart = { whole, changes: new Map(), gone: {} };
  const parts: Parts = [first];
  const gone: PatchPart['gone'] = {};
  let part = first;
  let length = 0;
  // Marks of deletions come before the lists, or what was deleted would look as if it got lost.
  const entries = (Object.entries(patch) as [SyncedStorageKey, unknown][]).sort(
    ([one], [other]) => Number(other === DELETED_IDS_KEY) - Number(one === DELETED_IDS_KEY),
  );
  for (const [key, value] of entries) {
    const records = toRecords(key, value);
    const known = records && getKnown(key);
    if (!known) {
      whole[key] = value;
      continue;
    }
    for (const [id, record] of records) {
      if (known.has(id) && isSameValue(record, known.get(id))) continue;
      const added = id.length + JSON.stringify(record).length;
      if (length && length + added > partLength) {
        part = { whole: {}, changes: new Map(), gone: {} };
        parts.push(part);
        length = 0;
        yield;
      }
      length += added;
      const changes = part.changes.get(key) ?? new Map();
      part.changes.set(key, changes.set(id, record));
    }
    const lost = [...known.keys()].filter((id) => !records.has(id));
    if (lost.length) gone[key] = lost;
  }
  // A record that moved to another list has to be there before it goes from its old one.
  part.gone = gone;
  return parts;
}

/** The part of a patch as an argument for the backend's procedure. */
export function toPatchRequest({ whole, changes, gone }: PatchPart, seen: string): PatchRequest {
  const keys = [...new Set([...changes.keys(), ...Object.keys(gone)])] as SyncedStorageKey[];
  const lists = keys.map((key) => [key, toValue(key, changes.get(key) ?? new Map())]);
  return {
    p_patch: { ...whole, ...Object.fromEntries(lists) },
    p_last_pulled_at: seen,
    p_gone: Object.fromEntries(keys.map((key) => [key, gone[key] ?? []])),
  };
}

function toValue(key: SyncedStorageKey, records: Records): unknown {
  if (key !== DELETED_IDS_KEY) return [...records.values()];
  const lists = new Map<string, Map<string, unknown>>();
  for (const [name, at] of records) {
    const end = name.indexOf(' ');
    const list = name.slice(0, end);
    const marks = lists.get(list) ?? new Map();
    lists.set(list, marks.set(name.slice(end + 1), at));
  }
  return Object.fromEntries([...lists].map(([list, marks]) => [list, Object.fromEntries(marks)]));
}
