import type { BoardItem, TrashEntry } from '../records/card/boardItem';
import { BOARD_KEY } from '../utils/boardSync';
import { parseShared } from './parsedText';
import { type Notes, restoreChanges } from './storedChanges';
import { readText } from './storedText';
import { TRASH_KEY } from './trash';
import { writeStorageList } from './writeStorageList';

/**
 * This window may delete a card before it hears what another window has just written into it. These words are written
 * into the card's newest copy in the trash.
 */
export function followTrashedCards(missed: readonly [id: string, changes: Notes][]) {
  const left = new Map(missed);
  if (!left.size) return;
  const trash = parseShared(TRASH_KEY, readText(TRASH_KEY) ?? '[]') as readonly TrashEntry[];
  const written = trash.map((entry) => {
    const card = entry.sourceKey === BOARD_KEY && (entry.content as BoardItem | undefined);
    const changes = card && left.get(String(card.id));
    if (!changes) return entry;
    left.delete(String(card.id));
    return { ...entry, content: restoreChanges(card, changes) };
  });
  if (left.size < missed.length) writeStorageList(TRASH_KEY, written);
}
