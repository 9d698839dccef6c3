import type { TrashEntry } from '../../../records/card/boardItem';
import { stringifyEntry } from '../../../records/stringifyList';
import { parseWithUnreadable } from '../../../storage/parsedText';
import { TRASH_KEY } from '../../../storage/trash';
import { BOARD_KEY } from '../../../utils/boardSync';
import { isRecord } from '../../../utils/isRecord';
import { getByteLength } from './getByteLength';

/** A record's own fields, with what the inspector knows of it. */
export type InspectedEntry = {
  /** Its place in the stored list. */
  _originalIndex: number;
  /** In bytes. */
  _size: number;
  /** The stored value, if it is no record. For an entry of the trash, the deleted record. */
  _originalValue?: unknown;
  /** The whole entry of the trash. */
  _displayMeta?: TrashEntry;
  [field: string]: unknown;
};

/**
 * Reads all entries of a stored list, also those that no other screen can read, so that users can find and
 * delete them. Other values have no entries. Cards are sorted by size, the largest first.
 */
export function parseInspectedValue(key: string, text: string | null): InspectedEntry[] {
  const entries = parseList(key, text).map((stored, _originalIndex): InspectedEntry => {
    const _size = getByteLength(stringifyEntry(stored));
    const place = { _originalIndex, _size };
    if (!isRecord(stored)) return { _originalValue: stored, ...place };
    if (key !== TRASH_KEY) return { ...stored, ...place };
    const entry = stored as TrashEntry;
    return { ...entry, _originalValue: entry.content, _displayMeta: entry, ...place };
  });
  nameEntries(entries);
  return key === BOARD_KEY ? entries.sort((left, right) => right._size - left._size) : entries;
}

/** The entry as it is stored. */
export function getInspectedRecord(entry: InspectedEntry): unknown {
  const { _originalIndex, _size, _displayMeta, ...fields } = entry;
  return _displayMeta ?? ('_originalValue' in fields ? fields._originalValue : fields);
}

/** A name by which the entry is found again after another window has changed the list. */
export const getEntryName = (entry: InspectedEntry) => names.get(entry) ?? '';
const names = new WeakMap<InspectedEntry, string>();

function nameEntries(entries: readonly InspectedEntry[]) {
  const counts = new Map<string, number>();
  for (const entry of entries) {
    const { sourceKey = '', deletedAt = '' } = entry._displayMeta ?? {};
    const record = entry._displayMeta ? entry._originalValue : getInspectedRecord(entry);
    const id = isRecord(record) && record.id != null ? record.id : record;
    const name = stringifyEntry([sourceKey, deletedAt, id]);
    const count = counts.get(name) ?? 0;
    counts.set(name, count + 1);
    names.set(entry, `${name} ${count}`);
  }
}

function parseList(key: string, text: string | null): readonly unknown[] {
  try {
    const list = text === null ? null : parseWithUnreadable(key, text);
    return Array.isArray(list) ? list : [];
  } catch {
    return [];
  }
}
