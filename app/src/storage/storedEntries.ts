/*
 * Turns stored text into a flat list of entries that can be compared one by one, and turns such a
 * list back into text. Stored lists pass as they are. For the keys in MAPS, a view reads the
 * record as pairs of name and value, and the same view must write them back. Both directions
 * therefore have to agree on the form of a pair.
 */
import { normalizeTabList } from '../records/card/boardTabs';
import { perObject } from '../records/perObject';
import { stringifyList } from '../records/stringifyList';
import { mergePartitionLists, stampPartitionList, type TabMember } from '../utils/boardSync';
import { isRecord } from '../utils/isRecord';
import { parseUnread } from './parsedText';
import { DELETED_IDS_KEY } from './tombstones';

type Pair = [name: string, value: unknown];
type MapView = { read: (map: object) => Pair[]; write: (pairs: Pair[]) => object };

const MAP: MapView = { read: Object.entries, write: Object.fromEntries };
const TABS: MapView = { read: readTabs, write: writeTabs };

/** Records whose members are changed one by one. Those of other records belong together. */
const MAPS: Record<string, MapView> = {
  'nefo-brain-dump-page-names': MAP,
  'nefo-cycle': MAP,
  'nefo-energy-bingo-v1': MAP,
  'nefo-shortcuts-v4': MAP,
  'nefo-pasteboard-tabs': TABS,
  'nefo-pasteboard-archived-tabs': TABS,
  [DELETED_IDS_KEY]: { read: perObject(flatten), write: unflatten },
};

/** What is stored as a list of what windows change one by one, or null when it is something else. */
export function readEntries(key: string, text: string | null): readonly unknown[] | null {
  // A missing key counts as empty, for lists and records alike, while null is the answer for a
  // value of the wrong kind.
  if (text === null) return [];
  try {
    const stored = parseUnread(key, text);
    // A list under a key that should hold a record is refused, since its view couldn't write it
    // back.
    if (Array.isArray(stored)) return key in MAPS ? null : stored;
    return isRecord(stored) ? (MAPS[key]?.read(stored) ?? null) : null;
  } catch {
    // Text that can't be read is no empty list: null keeps the two apart for the caller.
    return null;
  }
}

export function stringifyEntries(key: string, entries: readonly unknown[]): string {
  // A key without a view has no write, so its entries are stored as the list they are.
  return stringifyList(MAPS[key]?.write(entries as Pair[]) ?? entries);
}

function readTabs(stored: object): Pair[] {
  return Object.entries(stampPartitionList(stored, normalizeTabList(stored), 0)._members);
}

function writeTabs(pairs: readonly Pair[]): object {
  const _members = Object.fromEntries(pairs as [string, TabMember][]);
  // The record is as recent as its latest member: times of 3 and 8 give 8. The 0 covers an empty
  // list, for which Math.max alone would answer -Infinity.
  const updatedAt = Math.max(0, ...Object.values(_members).map(({ at }) => at));
  // Both sides get the same members, so neither brings in one that the other lacks.
  return mergePartitionLists({ _members }, { updatedAt, _members });
}

/** No key of page storage and no id holds this character. */
const BETWEEN = '\0';

/**
 * { a: { x: 1, y: 2 } } becomes two pairs, named a and x, and a and y, with BETWEEN in the middle.
 * An inner map without entries leaves no pair, so it is gone after the way back.
 */
function flatten(maps: object): Pair[] {
  return Object.entries(maps).flatMap(([name, map]) =>
    Object.entries(Object(map)).map(([id, value]): Pair => [name + BETWEEN + id, value]),
  );
}

/**
 * Groups the pairs by the name before BETWEEN. If a path occurs twice, the later value wins.
 */
function unflatten(pairs: readonly Pair[]): object {
  const maps = new Map<string, Pair[]>();
  for (const [path, value] of pairs) {
    const [name = '', id = ''] = path.split(BETWEEN);
    const map = maps.get(name);
    if (map) map.push([id, value]);
    else maps.set(name, [[id, value]]);
  }
  return Object.fromEntries([...maps].map(([name, map]) => [name, Object.fromEntries(map)]));
}
