const originals = new WeakMap<object, unknown>();
const unread = new WeakMap<object, readonly unknown[]>();
const withGaps = new WeakSet<object>();
/** What was read once is sound, and reading a long list takes a while. */
const sound = new WeakSet<object>();

/**
 * Reads a stored list: a damaged record is repaired, and what is no record is left out. Both stay
 * stored as they were until the user changes that very record.
 */
export function readList<Entry extends object>(
  stored: unknown,
  readEntry: (entry: unknown) => Entry | undefined,
): readonly Entry[] {
  if (isObject(stored) && sound.has(stored)) return stored as readonly Entry[];
  const entries: readonly unknown[] = Array.isArray(stored) ? stored : [stored];
  const left: unknown[] = [];
  const list: Entry[] = [];
  for (const entry of entries) {
    const record = readEntry(entry);
    if (record && record !== entry) originals.set(record, entry);
    if (record) list.push(record);
    else if (!isEmpty(entry)) left.push(entry);
  }
  const isSound = entries === stored && list.every((record, index) => record === entries[index]);
  if (isSound && list.length === entries.length) {
    sound.add(entries);
    return entries as readonly Entry[];
  }
  sound.add(list);
  unread.set(list, left);
  if (list.length + left.length < entries.length) withGaps.add(list);
  return list;
}

/** Whether empty entries are still stored between the records of a list that was read. */
export const hasGaps = (list: object) => withGaps.has(list);

/** Answers the changed list, which from now on carries what could not be read of the former one. */
export function keepUnread<List>(former: unknown, next: List): List {
  const left = isObject(former) && unread.get(former);
  if (left && isObject(next)) unread.set(next, left);
  return next;
}

/** What could not be read, and stays stored behind the list. */
export const getUnread = (list: readonly unknown[]): readonly unknown[] => unread.get(list) ?? [];

/** What is to be stored for a list that was read, or made out of one. */
export const toStoredEntries = (list: readonly unknown[]): readonly unknown[] => [
  ...list.map(toStoredEntry),
  ...getUnread(list),
];

export const toStoredEntry = (entry: unknown): unknown =>
  isObject(entry) && originals.has(entry) ? originals.get(entry) : entry;

const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null;

const isEmpty = (entry: unknown) => !entry || (isObject(entry) && !Object.keys(entry).length);
