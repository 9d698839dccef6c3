import { keepUnreadable, toStoredEntry } from '../../records/read/readList';
import { readStored } from '../../records/read/readStored';
import { isRecord } from '../../utils/isRecord';
import { isSameValue } from './canonicalJson';

/**
 * Reads both sides of a list. Most records are the same on both, and those are read only once, which
 * also spares the merge a second look.
 */
export function readLists<Entry extends { id?: unknown } | string>(
  key: string,
  local: unknown,
  remote: unknown,
): [readonly Entry[], readonly Entry[]] {
  const ours = readStored<readonly Entry[]>(key, local ?? [], []);
  const stored: readonly unknown[] = Array.isArray(remote) ? remote : [];
  const ids = new Set(stored.map(getId));
  // Records that share an id, or have none, get one of their own only when all are read together.
  const isSound = ids.size === stored.length && !ids.has(undefined);
  if (!isSound || !ours.length) return [ours, readStored(key, remote ?? [], [])];

  const known = findSame(ours, stored);
  const others = stored.filter((_, index) => !known[index]);
  const read = readStored<readonly Entry[]>(key, others, []);
  const byEntry = new Map(read.map((record) => [toStoredEntry(record), record]));
  const theirs = stored.flatMap((entry, index) => known[index] ?? byEntry.get(entry) ?? []);
  return [ours, keepUnreadable(read, theirs)];
}

const getId = (entry: unknown) => (isRecord(entry) ? entry.id : undefined);

/** Both lists have nearly the same order, so the next record is mostly the one that is wanted. */
function findSame<Entry>(records: readonly Entry[], stored: readonly unknown[]) {
  let places: Map<unknown, number> | undefined;
  let next = 0;
  return stored.map((entry) => {
    const id = getId(entry);
    if (getId(records[next]) !== id) {
      places ??= new Map(records.map((record, place) => [getId(record), place]));
      const place = places.get(id);
      if (place === undefined) return undefined;
      next = place;
    }
    const record = records[next++];
    return isSameValue(toStoredEntry(record), entry) ? record : undefined;
  });
}
