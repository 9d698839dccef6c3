/*
 * Joins two maps of deletion marks, list by list and id by id, so that the result does not depend
 * on which side comes first. listMarks flattens such a map into single rows.
 */
import type { TombstoneMap } from '../../storage/tombstones';
import { isRecord } from '../../utils/isRecord';
import { toTime } from '../../utils/toTime';
import { compareTexts } from './canonicalJson';

/** A deletion that either side knows of stays known; of two the later one counts. */
export function mergeTombstones(local: TombstoneMap = {}, remote: TombstoneMap = {}): TombstoneMap {
  const keys = new Set([...Object.keys(local), ...Object.keys(remote)]);
  const buckets = [...keys].sort().map((key) => {
    const bucket = new Map(entriesOf(local, key));
    for (const [id, deletedAt] of entriesOf(remote, key)) {
      const known = bucket.get(id);
      // With marks of 10:00 and 12:00 for one id, 12:00 stays.
      if (!known || compareDeletions(deletedAt, known) > 0) bucket.set(id, deletedAt);
    }
    return [key, Object.fromEntries([...bucket].sort(([a], [b]) => (a < b ? -1 : 1)))] as const;
  });
  // Lists without marks are dropped, so { a: {} } becomes {}.
  return Object.fromEntries(buckets.filter(([, bucket]) => Object.keys(bucket).length));
}

/** All marks, each under the name of its list and its id. */
export const listMarks = (map: Readonly<Record<string, unknown>>): [name: string, at: unknown][] =>
  Object.entries(map).flatMap(([list, ids]) =>
    Object.entries(isRecord(ids) ? ids : {}).map(([id, at]): [string, unknown] => [
      `${list} ${id}`,
      at,
    ]),
  );

function entriesOf(map: TombstoneMap, key: string): [string, string][] {
  // A missing or malformed bucket counts as empty.
  const bucket = Object.hasOwn(map, key) ? map[key] : undefined;
  return isRecord(bucket) ? Object.entries(bucket) : [];
}

/**
 * Marks of the same moment but different spelling are ordered as text, so both devices choose
 * alike.
 */
const compareDeletions = (left: string, right: string) =>
  toTime(left) - toTime(right) || compareTexts(left, right);
