import { perObject } from '../records/perObject';
import { stringifyList } from '../records/stringifyList';
import { isRecord } from '../utils/isRecord';
import { parseWithUnreadable } from './parsedText';
import { findKeysMergedAs } from './syncKeys';
import { DELETED_IDS_KEY } from './tombstones';

/**
 * Keys whose records windows change member by member. The members of other records, such as
 * a timer's run, belong together.
 */
const MAPS = new Set<string>([
  ...findKeysMergedAs('settings', 'tabs', 'deletions', 'times'),
  'nefo-energy-bingo-v1',
  'nefo-shortcuts-v4',
]);

/** A stored list or record that windows change part by part; null for anything else. */
export function readWithParts(key: string, text: string | null): object | null {
  const isMap = MAPS.has(key);
  if (!text) return isMap ? {} : [];
  try {
    const stored = parseWithUnreadable(key, text);
    if (!isMap) return Array.isArray(stored) ? stored : null;
    if (!isRecord(stored)) return null;
    return key === DELETED_IDS_KEY ? joinMaps(stored) : stored;
  } catch {
    return null;
  }
}

export const stringifyWithParts = (key: string, value: object): string =>
  stringifyList(key === DELETED_IDS_KEY ? splitMaps(value) : value);

/** Separates the key of a list from an id. Neither of them holds this character. */
const BETWEEN = '\0';

/**
 * Joins the deletions of all lists into one record. Each list has a map of its own, but only from its first
 * deletion on: if two windows made the first ones at once, one map would replace the other.
 */
const joinMaps = perObject((maps: object) =>
  Object.fromEntries(
    Object.entries(maps).flatMap(([name, map]) =>
      Object.entries(Object(map)).map(([id, value]) => [name + BETWEEN + id, value]),
    ),
  ),
);

function splitMaps(joined: object): object {
  const maps = new Map<string, [id: string, value: unknown][]>();
  for (const [path, value] of Object.entries(joined)) {
    const [name = '', id = ''] = path.split(BETWEEN);
    const map = maps.get(name);
    if (map) map.push([id, value]);
    else maps.set(name, [[id, value]]);
  }
  return Object.fromEntries([...maps].map(([name, map]) => [name, Object.fromEntries(map)]));
}
