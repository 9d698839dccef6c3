import { stringifyEntry } from '../records/stringifyList';
import { createUuid } from '../utils/createUuid';
import { createDatabase } from './createDatabase';
import { quietStorage, WRITTEN_KEY } from './quietStorage';
import { ORDER, type PartChange, partsById } from './storedChanges';

/** What a write has left of one part of a list or a record. */
type Row = {
  key: string;
  id: string;
  /** Null if the part was removed. */
  text: string | null;
  at: string;
  /** The mark's name at that time. */
  name: string;
};

export type News = { key: string; at: string; changes: readonly PartChange[] };

/** Holds the stamp of the latest change that the database knows. No part has such a path. */
const LATEST = 'latest';

const run = createDatabase({
  name: 'tavrin-written',
  stores: ['parts'],
  failure: 'changes',
  durability: 'strict',
});

const FLUSH_MS = 500;
/** Changes that were stored so shortly before the latest one may have been overwritten by another window. */
const OVERWRITTEN_MS = 5000;
/** By then, the browser has written everything. */
const KEEP_MS = 3 * 3_600_000;

const toTime = (stamp = '') => Number.parseFloat(stamp) || 0;
const readMark = () => {
  const [name, at] = quietStorage.getItem(WRITTEN_KEY)?.split(' ') ?? [];
  return { name, at };
};

function writeMark(name = createUuid(), at = '') {
  try {
    quietStorage.setItem(WRITTEN_KEY, `${name} ${at}`);
  } catch {
    // With an older stamp, the next page puts back what is there already.
  }
  return name;
}

/**
 * The more a page stores, the later the browser writes page storage to the disk, up to some minutes. So the changes of
 * the last hours are also in a database, which is on the disk at once. If the browser has crashed, `lost` is what was
 * changed before `opened` and is missing in page storage since then.
 */
export async function openUnwritten(opened: number) {
  const rows = new Map<string, Row>();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const lost = await findLost(opened).catch((error): Row[] => {
    console.warn(error);
    return [];
  });
  return { lost: toNews(lost), note, flush };

  /** To be called after each write with the whole new value. */
  function note(key: string, value: object, changes: readonly PartChange[], at: string) {
    const name = writeMark(readMark().name, at);
    const parts = partsById(value);
    const add = (id: string, text: string | null) =>
      rows.set(toPath({ key, id }), { key, id, text, at, name });
    for (const { id } of changes) add(id, parts.has(id) ? stringifyEntry(parts.get(id)) : null);
    // Also the place of an added part is found by it.
    const hasNewOrder = changes.some(({ id, isThere }) => isThere || id === ORDER);
    if (hasNewOrder && Array.isArray(value)) add(ORDER, JSON.stringify([...parts.keys()]));
    timer ??= setTimeout(flush, FLUSH_MS);
  }

  async function flush(isClosing = false) {
    clearTimeout(timer);
    timer = undefined;
    const mark = readMark();
    // Nothing of a former user is stored after the device was cleared.
    const kept = [...rows].filter(([, row]) => row.name === mark.name);
    rows.clear();
    if (!kept.length) return;
    await run('parts', 'readwrite', (parts) => {
      for (const [path, row] of kept) {
        const put = () => parts.put(row, path);
        if (isClosing) put();
        else {
          // Another window may have changed the part later, and told the database earlier.
          const former = parts.get(path);
          former.onsuccess = () => toTime(former.result?.at) <= toTime(row.at) && put();
        }
      }
      const request = parts.put(mark.at, LATEST);
      // The page won't hear of any result.
      if (isClosing) parts.transaction.commit();
      return request;
    }).catch(console.warn);
  }
}

async function findLost(opened: number): Promise<Row[]> {
  const { name, at } = readMark();
  const known = toTime(await run('parts', 'readonly', (parts) => parts.get(LATEST)));
  if (known > toTime(at)) {
    const stored: (Row | string)[] = await run('parts', 'readonly', (parts) => parts.getAll());
    const rows = stored.filter((row) => typeof row === 'object');
    // The browser may have crashed before it wrote the first mark to the disk.
    const [newest] = rows.toSorted((one, other) => toTime(other.at) - toTime(one.at));
    const since = toTime(at) - OVERWRITTEN_MS;
    return rows.filter(
      (row) =>
        row.name === (name ?? newest?.name) && toTime(row.at) > since && toTime(row.at) < opened,
    );
  }
  if (known && known < Date.now() - KEEP_MS) {
    await run('parts', 'readwrite', (parts) => parts.clear());
  }
  return [];
}

function toNews(rows: readonly Row[]): News[] {
  const news = new Map<string, { key: string; at: string; changes: PartChange[] }>();
  for (const { key, id, text, at } of rows) {
    const item = news.get(key) ?? { key, at, changes: [] };
    const isThere = id === ORDER ? undefined : text !== null;
    item.changes.push({ id, text: text ?? undefined, isThere });
    news.set(key, { ...item, at: toTime(at) > toTime(item.at) ? at : item.at });
  }
  return [...news.values()];
}

const toPath = ({ key, id }: Pick<Row, 'key' | 'id'>) => `${key} ${id}`;
