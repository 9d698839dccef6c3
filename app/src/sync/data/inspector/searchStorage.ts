import { stringifyEntry } from '../../../records/stringifyList';
import { getInspectedRecord, type InspectedEntry } from './parseInspectedValue';
import type { InspectedKey } from './storageKeys';

export type FoundKey = InspectedKey & {
  /** Set when some of its entries were left out. */
  matches?: number;
};

/** A key whose name matches shows all that it holds; of an open one the entries are looked through. */
export function searchStorage(
  keys: readonly InspectedKey[],
  text: string,
  { getLabel, looksInside }: { getLabel: (key: InspectedKey) => string; looksInside: boolean },
): FoundKey[] {
  const sought = text.toLowerCase();
  return keys.flatMap((key) => {
    if (getLabel(key).toLowerCase().includes(sought)) return key;
    const entries = (looksInside && key.entries) || [];
    const found = entries.filter((entry) => entrySearchText(entry).includes(sought));
    if (!found.length) return [];
    const matches = found.length < entries.length ? found.length : undefined;
    return { ...key, entries: found, matches };
  });
}

const texts = new WeakMap<InspectedEntry, string>();

export function entrySearchText(entry: InspectedEntry): string {
  const known = texts.get(entry);
  if (known !== undefined) return known;
  const text = writeShort(getInspectedRecord(entry)).toLowerCase();
  texts.set(entry, text);
  return text;
}

/** All of a record but pictures and the ends of long texts, which nobody reads or looks for here. */
export function writeShort(record: unknown): string {
  try {
    return JSON.stringify(record, shorten);
  } catch {
    // The browser cannot write a record that is nested too deeply.
    return stringifyEntry(record).slice(0, 200);
  }
}

function shorten(_field: string, value: unknown): unknown {
  if (typeof value !== 'string' || value.length <= 200) return value;
  return value.startsWith('data:') && value.length > 1024
    ? '[data-url]'
    : `${value.slice(0, 200)}…`;
}
