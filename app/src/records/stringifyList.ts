import { perObject } from './perObject';
import { toStoredEntries } from './read/readList';

/**
 * Returns the text to store for a list. The texts of unchanged records are remembered, since a change
 * replaces only one record of thousands.
 */
export function stringifyList(value: unknown): string {
  if (!Array.isArray(value)) return stringify(value);
  const entries = toStoredEntries(value);
  const texts = Array.from(entries, stringifyEntry);
  if (import.meta.env.DEV && `[${texts}]` !== stringify(entries)) {
    throw new Error('A stored record was changed in place, so its change would be lost');
  }
  // The brackets are added to the first and last text, since adding them to the joined text would copy
  // all of it once more.
  texts[0] = `[${texts[0] ?? ''}`;
  texts.push(`${texts.pop()}]`);
  return texts.join();
}

export const stringifyEntry = (entry: unknown): string =>
  typeof entry === 'object' && entry ? stringifyRecord(entry) : (JSON.stringify(entry) ?? 'null');

const stringifyRecord = perObject(stringify);

function stringify(value: unknown): string {
  try {
    return JSON.stringify(value);
  } catch (error) {
    // A damaged record may be nested so deeply that the browser runs out of stack.
    if (error instanceof RangeError) return stringifyDeep(value);
    throw error;
  }
}

/** Works with a list of open values instead of recursion. */
function stringifyDeep(root: unknown): string {
  const texts: string[] = [];
  const rest: [text: string, value?: unknown][] = [['', root]];
  for (let next = rest.pop(); next; next = rest.pop()) {
    const [text, value] = next;
    texts.push(text);
    if (next.length === 1) continue;
    if (typeof value !== 'object' || !value) {
      texts.push(JSON.stringify(value) ?? 'null');
      continue;
    }
    const isList = Array.isArray(value);
    const members = Object.entries(value).filter(([, member]) => isList || member !== undefined);
    texts.push(isList ? '[' : '{');
    rest.push([isList ? ']' : '}']);
    for (const [index, [name, member]] of [...members.entries()].reverse()) {
      rest.push([`${index ? ',' : ''}${isList ? '' : `${JSON.stringify(name)}:`}`, member]);
    }
  }
  return texts.join('');
}
