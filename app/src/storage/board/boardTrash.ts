import type { BoardItem, TrashEntry } from '../../records/boardItem';
import { BOARD_KEY } from '../../utils/boardSync';
import { parseOr, readText, writeText } from '../storedText';
import { TRASH_KEY } from '../useDeletionState';

/** An unreadable trash counts as empty. */
export function readTrash(): TrashEntry[] {
  const trash = parseOr<unknown>(readText(TRASH_KEY), []);
  return Array.isArray(trash) ? trash : [];
}

/** The newest copy of each card in the trash. */
export function readTrashedCards(): Map<string, BoardItem> {
  const cards = readTrash().filter(isCardEntry).reverse();
  return new Map(cards.map(({ content }) => [String(content.id), content]));
}

export function isCardEntry(entry: TrashEntry): entry is TrashEntry<BoardItem> {
  return entry.sourceKey === BOARD_KEY && Boolean(entry.content);
}

/** Puts records of any list into the trash. Answers whether they are there. */
export function moveToTrash(records: readonly unknown[], sourceKey = 'unknown'): boolean {
  if (!records?.length) return false;
  const deletedAt = new Date().toISOString();
  const entries = records.map((content) => ({ content, sourceKey, deletedAt }));
  try {
    writeText(TRASH_KEY, JSON.stringify([...entries, ...readTrash()]));
    return true;
  } catch (error) {
    console.error('Failed to move to trash:', error);
    return false;
  }
}
