import { hasMeaningfulLocalValue } from '../records/hasMeaningfulLocalValue';
import { NOTES_KEY } from '../records/notes/desktopNotes';
import { readStored } from '../records/read/readStored';
import { parseStoredDate } from '../utils/dateUtils';
import { SYNCED_KEYS, SYNCED_STORAGE_KEYS } from './syncKeys';
import { TRASH_KEY } from './trash';

/** Whether a stored value holds anything but settings and what pages store when they start. */
export function isMadeByUser(key: string, stored: unknown): boolean {
  if (!MADE_KEYS.includes(key)) return false;
  const value = readStored<unknown>(key, stored, null);
  if (!hasMeaningfulLocalValue(key, value)) return false;
  if (!PREFILLED_KEYS.includes(key)) return true;
  return [value].flat().some((record) => {
    const { id, updatedAt } = Object(record);
    // Records that the user has just added may have no time yet, but their ids begin like this.
    return Number(parseStoredDate(updatedAt)) > 0 || /^(thought|layout|custom)-/.test(id);
  });
}

/**
 * Whether the text is so long that only the user can have made it. Reading thousands of records to find that
 * out would hold up the page.
 */
export const isLongList = (key: string, text: string | null): boolean =>
  text !== null && text.length > 10_000 && MADE_KEYS.includes(key) && !PREFILLED_KEYS.includes(key);

const MADE_KEYS: readonly string[] = [
  ...SYNCED_STORAGE_KEYS.filter((key) => SYNCED_KEYS[key].countedAs || SYNCED_KEYS[key].isMade),
  NOTES_KEY,
  TRASH_KEY,
];

/** Pages store defaults under these keys when they start. Such records carry no time of a change. */
const PREFILLED_KEYS: readonly string[] = SYNCED_STORAGE_KEYS.filter(
  (key) => SYNCED_KEYS[key].isPrefilled,
);
