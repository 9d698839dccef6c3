import { stringifyList } from '../records/stringifyList';
import { isRecord } from '../utils/isRecord';
import { stampAfter } from '../utils/stampAfter';
import { parseOr, readText, writeText } from './storedText';

/**
 * When each record was deleted: by the storage key of its list, then by its id. Other devices still have the
 * record. `sync/merge/mergeSyncedItems.ts` decides whether it goes there, too, or was changed since.
 */
export type TombstoneMap = Record<string, Record<string, string>>;

export const DELETED_IDS_KEY = 'nefo-deleted-ids';

type Id = number | string;

export function readTombstones(): TombstoneMap {
  return parseTombstones(readText(DELETED_IDS_KEY));
}

/** The tombstones as they are stored, or null for a damaged text, whose ids are unknown. */
export function readDeletedMetadata(): unknown {
  return parseOr<unknown>(readText(DELETED_IDS_KEY) ?? '{}', null);
}

/** Whatever is no map counts as an empty one. */
export function parseTombstones(text: string | null): TombstoneMap {
  const lists = Object.entries(toMap(parseOr<unknown>(text, null)));
  return toMap(Object.fromEntries(lists.map(([key, ids]) => [key, toMap(ids)])));
}

export function writeTombstones(map: TombstoneMap) {
  writeText(DELETED_IDS_KEY, stringifyList(map));
}

/** Notes that these records were deleted, so that no merge brings them back. */
export function addTombstones(
  storageKey: string,
  ids: readonly (Id | null | undefined)[],
  at: string | ((id: Id) => string) = new Date().toISOString(),
) {
  if (!storageKey || !isFilledList(ids)) return;
  const map = readTombstones();
  const added = ids
    .filter((id) => id != null)
    .map((id) => [id, typeof at === 'string' ? at : at(id)]);
  map[storageKey] = { ...map[storageKey], ...Object.fromEntries(added) };
  writeTombstones(map);
}

export function removeTombstones(storageKey: string, ids: readonly Id[]) {
  const map = readTombstones();
  const deleted = map[storageKey];
  if (!deleted || !isFilledList(ids)) return;
  for (const id of ids) delete deleted[id];
  if (!Object.keys(deleted).length) delete map[storageKey];
  writeTombstones(map);
}

export function getIds(list: unknown): Id[] {
  return Array.isArray(list) ? list.flatMap((record) => record?.id ?? []) : [];
}

type Stamped = { updatedAt?: string | number | null; _boardSync?: { revision?: number } };

/** Later than every change of the deleted records. */
export const stampDeletion = (records: readonly Stamped[], now = new Date().toISOString()) =>
  records
    .flatMap(({ updatedAt, _boardSync }) => [updatedAt, _boardSync?.revision])
    .reduce<string>((at, known) => stampAfter(known, at), now);

/** Later than the last change of a record and than its deletion, from which it may have come back. */
export function stampChange(storageKey: string, { id, updatedAt }: Stamped & { id: Id }): string {
  const { [id]: deletedAt } = readTombstones()[storageKey] ?? {};
  const changedAt = stampAfter(updatedAt);
  return changedAt > (deletedAt ?? '') ? changedAt : stampAfter(deletedAt);
}

/** Whether there is anything to note. A value that is no list counts as an empty one. */
const isFilledList = (ids: unknown) => Array.isArray(ids) && ids.length > 0;

/** Without a prototype, so that an id such as `__proto__` is a key like any other. */
function toMap<Value>(value: unknown): Record<string, Value> {
  return Object.assign(Object.create(null), isRecord(value) ? value : {});
}
