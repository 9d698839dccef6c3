import { stringifyEntry } from '../../../records/stringifyList';
import { getInspectedRecord, type InspectedEntry } from './parseInspectedValue';
import type { InspectedKey } from './storageKeys';

export type FoundKey = InspectedKey & {
  /** The number of matching entries, if others were left out. */
  matches?: number;
};

/** Finds keys by name, with all of their entries. In other open keys, it finds the entries that match. */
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

/** The text of a record without pictures and the ends of long texts, for which nobody searches here. */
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
