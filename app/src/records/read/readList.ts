const originals = new WeakMap<object, unknown>();
const unreadable = new WeakMap<object, readonly unknown[]>();
const withGaps = new WeakSet<object>();
/** The lists that were read and so hold only valid records. They needn't be read again. */
const sound = new WeakSet<object>();

/**
 * Reads a stored list. Damaged records are repaired, and entries that aren't records are left out. In
 * storage both stay as they are until the user changes that record.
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
  unreadable.set(list, left);
  if (list.length + left.length < entries.length) withGaps.add(list);
  return list;
}

/** Whether the stored list that was read here still has empty entries between its records. */
export const hasGaps = (list: object) => withGaps.has(list);

/**
 * Returns the changed list, and remembers that the unreadable entries of the former list belong to it.
 */
export function keepUnreadable<List>(former: unknown, next: List): List {
  const left = isObject(former) && unreadable.get(former);
  if (left && isObject(next)) unreadable.set(next, left);
  return next;
}

/** The unreadable entries of a list. They are stored behind its records. */
export const getUnreadable = (list: readonly unknown[]): readonly unknown[] =>
  unreadable.get(list) ?? [];

/** The entries to store for a list that was read, or made from such a list. */
export const toStoredEntries = (list: readonly unknown[]): readonly unknown[] => [
  ...list.map(toStoredEntry),
  ...getUnreadable(list),
];

export const toStoredEntry = (entry: unknown): unknown =>
  isObject(entry) && originals.has(entry) ? originals.get(entry) : entry;

const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null;

const isEmpty = (entry: unknown) => !entry || (isObject(entry) && !Object.keys(entry).length);
