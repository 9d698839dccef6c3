import { isRecord } from '../utils/isRecord';
import { stringifyEntry } from './stringifyList';

/**
 * Parses the text of a list that another writer has changed. Usually one record of thousands is new.
 * The others stay the same objects as in the former list, so that nothing reads or renders them again.
 * Throws if the text is not JSON.
 */
export function parseChanged(former: unknown, text: string): unknown {
  if (!Array.isArray(former) || text[0] !== '[' || text.at(-1) !== ']') return JSON.parse(text);
  // With a comma behind each entry.
  const entries = `${text.slice(1, -1)},`;
  // `startsWith` would take fifteen times as long.
  const isAt = (place: number, entry: string) =>
    entries.slice(place, place + entry.length) === entry;
  let from = 0;
  let first = 0;
  for (; first < former.length; first++) {
    const entry = stringifyEntry(former[first]);
    if (entries[from + entry.length] !== ',' || !isAt(from, entry)) break;
    from += entry.length + 1;
  }
  let to = entries.length;
  let last = former.length;
  for (; last > first; last--) {
    const entry = stringifyEntry(former[last - 1]);
    const start = to - entry.length - 1;
    const isWhole = start === from || (start > from && entries[start - 1] === ',');
    if (!isWhole || !isAt(start, entry)) break;
    to = start;
  }
  const rest = entries.slice(from, to);
  // No entry was found, so the list is empty or damaged.
  if (rest.trim() === ',') return JSON.parse(text);
  const changed = rest ? JSON.parse(`[${rest.slice(0, -1)}]`) : [];
  return [
    ...former.slice(0, first),
    ...keepUnchanged(former.slice(first, last), changed),
    ...former.slice(last),
  ];
}

/**
 * Replaces parsed records by the former ones with the same text. These stand between two changed records,
 * or the list has got another order.
 */
function keepUnchanged(former: readonly unknown[], parsed: readonly unknown[]): unknown[] {
  const known = new Map(former.map((entry) => [getId(entry), entry]));
  return parsed.map((entry) => {
    const before = known.get(getId(entry));
    return before && stringifyEntry(before) === stringifyEntry(entry) ? before : entry;
  });
}

const getId = (entry: unknown) => (isRecord(entry) ? entry.id : undefined);
