import type { TrashEntry } from '../records/card/boardItem';
import { parseOr, readText, storeText } from './storedText';

export const TRASH_KEY = 'nefo-trash-bin';

export function readTrash(): TrashEntry[] {
  return parseTrash(readText(TRASH_KEY));
}

/** Whatever is no list counts as an empty one. */
export function parseTrash(text: string | null): TrashEntry[] {
  const trash = parseOr<unknown>(text, null);
  return Array.isArray(trash) ? trash.filter(Boolean) : [];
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
    storeText(TRASH_KEY, JSON.stringify([...entries, ...readTrash()]));
    return true;
  } catch (error) {
    console.error('Failed to move to trash:', error);
    return false;
  }
}
