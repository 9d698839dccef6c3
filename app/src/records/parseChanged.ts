import { stringifyEntry } from './stringifyList';

/**
 * Reads a text that was stored in place of a known list. Another writer changes one record out of
 * thousands, and the others stay the same objects, so that nobody reads or draws them again. Throws for
 * what is no JSON.
 */
export function parseChanged(former: unknown, text: string): unknown {
  if (!Array.isArray(former) || text[0] !== '[' || text.at(-1) !== ']') return JSON.parse(text);
  // Each with a comma behind it.
  const entries = `${text.slice(1, -1)},`;
  // `startsWith` takes fifteen times as long.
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
  // The list is empty, or damaged.
  if (rest.trim() === ',') return JSON.parse(text);
  const changed = rest ? JSON.parse(`[${rest.slice(0, -1)}]`) : [];
  return [...former.slice(0, first), ...changed, ...former.slice(last)];
}
