import { perObject } from '../records/perObject';
import { stringifyList } from '../records/stringifyList';
import { isRecord } from '../utils/isRecord';
import { parseUnread } from './parsedText';
import { DELETED_IDS_KEY } from './tombstones';

type Pair = [name: string, value: unknown];

/** Records whose members are changed one by one. Those of other records belong together. */
const MAPS: Record<string, { read: (map: object) => Pair[]; write: (pairs: Pair[]) => object }> = {
  'nefo-brain-dump-page-names': { read: Object.entries, write: Object.fromEntries },
  'nefo-cycle': { read: Object.entries, write: Object.fromEntries },
  'nefo-energy-bingo-v1': { read: Object.entries, write: Object.fromEntries },
  'nefo-shortcuts-v4': { read: Object.entries, write: Object.fromEntries },
  [DELETED_IDS_KEY]: { read: perObject(flatten), write: unflatten },
};

/** What is stored as a list of what windows change one by one, or null when it is something else. */
export function readEntries(key: string, text: string | null): readonly unknown[] | null {
  if (text === null) return [];
  try {
    const stored = parseUnread(key, text);
    if (Array.isArray(stored)) return stored;
    return isRecord(stored) ? (MAPS[key]?.read(stored) ?? null) : null;
  } catch {
    return null;
  }
}

export function stringifyEntries(key: string, entries: readonly unknown[]): string {
  return stringifyList(MAPS[key]?.write(entries as Pair[]) ?? entries);
}

/** No key of page storage and no id holds this character. */
const BETWEEN = '\0';

function flatten(maps: object): Pair[] {
  return Object.entries(maps).flatMap(([name, map]) =>
    Object.entries(Object(map)).map(([id, value]): Pair => [name + BETWEEN + id, value]),
  );
}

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
