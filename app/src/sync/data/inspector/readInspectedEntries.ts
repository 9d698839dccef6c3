import type { TrashEntry } from '../../../records/card/boardItem';
import { parseShared } from '../../../storage/parsedText';
import { readText } from '../../../storage/storedText';
import { readTrash, TRASH_KEY } from '../../../storage/trash';

export type InspectedEntry = {
  /** Finds the record again after the list has changed. */
  id: string;
  record: unknown;
};

/** The records of a list as they are stored now; whatever is no list has none. */
export function readInspectedEntries(key: string): InspectedEntry[] {
  const records = key === TRASH_KEY ? readTrash() : readRecords(key);
  const identify = key === TRASH_KEY ? identifyTrashed : identifyRecord;
  const counts = new Map<string, number>();
  return records.map((record) => {
    const id = identify(record);
    const count = counts.get(id) ?? 0;
    counts.set(id, count + 1);
    return { id: count ? `${id} ${count}` : id, record };
  });
}

/** Other screens have parsed the long lists already. */
function readRecords(key: string): unknown[] {
  const text = readText(key);
  try {
    const list = text === null ? null : parseShared(key, text);
    return Array.isArray(list) ? list.filter(Boolean) : [];
  } catch {
    return [];
  }
}

const identifyTrashed = (record: unknown) => {
  const { sourceKey, deletedAt, content } = record as TrashEntry;
  return `${sourceKey} ${deletedAt} ${identifyRecord(content)}`;
};

const identifyRecord = (record: unknown) =>
  String((record as { id?: unknown } | null)?.id ?? JSON.stringify(record));
