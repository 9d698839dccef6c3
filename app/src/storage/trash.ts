import type { TrashEntry } from '../records/card/boardItem';
import { readStored } from '../records/read/readStored';
import { stringifyList } from '../records/stringifyList';
import { parseOr, readText, storeText } from './storedText';

export const TRASH_KEY = 'nefo-trash-bin';

export function readTrash(): readonly TrashEntry[] {
  return parseTrash(readText(TRASH_KEY));
}

export function parseTrash(text: string | null): readonly TrashEntry[] {
  return readStored(TRASH_KEY, parseOr<readonly TrashEntry[]>(text, []), []);
}

/** The trash with more records in front. Whatever was stored there stays. */
export function withTrashed(
  records: readonly unknown[],
  sourceKey: string,
  deletedAt = new Date().toISOString(),
): unknown[] {
  const trash: unknown = JSON.parse(readText(TRASH_KEY) ?? '[]');
  return [...records.map((content) => ({ content, sourceKey, deletedAt })), trash].flat();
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
  try {
    storeText(TRASH_KEY, stringifyList(withTrashed(records, sourceKey)));
    return true;
  } catch (error) {
    console.error('Failed to move to trash:', error);
    return false;
  }
}
