import { stringifyEntry } from './stringifyList';

/**
 * Reads a text that was stored in place of a known list. Another writer changes one record out of
 * thousands, and the others stay the same objects, so that nobody reads or draws them again. Throws for
 * what is no JSON.
 */
export function parseChanged(former: unknown, text: string): unknown {
  if (!Array.isArray(former) || text[0] !== '[' || text.at(-1) !== ']') return JSON.parse(text);
  let from = 1;
  let first = 0;
  for (; first < former.length; first++) {
    const entry = stringifyEntry(former[first]);
    if (text[from + entry.length] !== ',' || !text.startsWith(entry, from)) break;
    from += entry.length + 1;
  }
  let to = text.length - 1;
  let last = former.length;
  for (; last > first; last--) {
    const entry = stringifyEntry(former[last - 1]);
    const start = to - entry.length;
    const isWhole = start === from || (start > from && text[start - 1] === ',');
    if (!isWhole || !text.startsWith(entry, start)) break;
    to = start - 1;
  }
  // Only a damaged text has a comma there with nothing behind it.
  if (from === to) return JSON.parse(text);
  const changed = from < to ? JSON.parse(`[${text.slice(from, to)}]`) : [];
  return [...former.slice(0, first), ...changed, ...former.slice(last)];
}
