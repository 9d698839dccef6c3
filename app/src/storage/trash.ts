import type { TrashEntry } from '../records/card/boardItem';
import { keepUnread } from '../records/read/readList';
import { readStored } from '../records/read/readStored';
import { stringifyList } from '../records/stringifyList';
import { parseOr, readText, storeText } from './storedText';

export const TRASH_KEY = 'nefo-trash-bin';

export function readTrash(): readonly TrashEntry[] {
  return parseTrash(readText(TRASH_KEY));
}

/** Whatever is no list counts as an empty one. */
export function parseTrash(text: string | null): readonly TrashEntry[] {
  return readStored(TRASH_KEY, parseOr<readonly TrashEntry[]>(text, []), []);
}

/**
 * Puts records of any list into the trash, and answers whether they are there. The caller announces
 * it, once they have left their list.
 */
export function moveToTrash(
  records: readonly unknown[] | undefined,
  sourceKey = 'unknown',
): boolean {
  if (!records?.length) return false;
  const deletedAt = new Date().toISOString();
  const entries = records.map((content) => ({ content, sourceKey, deletedAt }));
  try {
    const trash = readTrash();
    storeText(TRASH_KEY, stringifyList(keepUnread(trash, [...entries, ...trash])));
    return true;
  } catch (error) {
    console.error('Failed to move to trash:', error);
    return false;
  }
}
