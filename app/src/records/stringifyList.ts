import { perObject } from './perObject';
import { toStoredEntries } from './read/readList';

/**
 * The text to store for a list. A press changes one record out of thousands, and only that one is
 * turned into text again.
 */
export function stringifyList(value: unknown): string {
  if (!Array.isArray(value)) return JSON.stringify(value);
  const entries = toStoredEntries(value);
  const texts = Array.from(entries, stringifyEntry);
  if (import.meta.env.DEV && `[${texts}]` !== JSON.stringify(entries)) {
    throw new Error('A stored record was changed in place, so its change would be lost');
  }
  // Brackets around the joined text would copy all of it once more.
  texts[0] = `[${texts[0] ?? ''}`;
  texts.push(`${texts.pop()}]`);
  return texts.join();
}

const stringifyEntry = (entry: unknown) =>
  typeof entry === 'object' && entry ? stringifyRecord(entry) : (JSON.stringify(entry) ?? 'null');

const stringifyRecord = perObject((record: object) => JSON.stringify(record));
