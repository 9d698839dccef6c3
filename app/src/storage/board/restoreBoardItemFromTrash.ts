import type { BoardItemId } from '../../records/card/boardItem';
import { keepUnreadable } from '../../records/read/readList';
import { idEquals } from '../../utils/taskIdentity';
import { createJournal } from '../createJournal';
import { readTrash, TRASH_KEY } from '../trash';
import { commitBoardChange } from './commitBoardChange';
import { setStoredItems } from './storedItems';
import { isCardEntry, readTrashedCards } from './trashedCards';

/** Answers whether the card is back on the board. */
export function restoreBoardItemFromTrash(id: BoardItemId): boolean {
  const trashed = readTrashedCards().get(String(id));
  if (!trashed) return false;
  const updatedAt = new Date().toISOString();
  const putBack = () =>
    commitBoardChange({
      restoreIds: [id],
      notifyError: false,
      setItems: setStoredItems,
      updateItems: (items) =>
        items.some((item) => idEquals(item.id, id))
          ? items.map((item) => (idEquals(item.id, id) ? { ...item, updatedAt } : item))
          : [...items, { ...trashed, updatedAt }],
    }).ok;

  const trash = readTrash();
  const others = trash.filter((entry) => !(isCardEntry(entry) && idEquals(entry.content.id, id)));
  const journal = createJournal();
  const isBack = putBack();
  try {
    // Where storage is full, the board can only grow once the trash has shrunk.
    journal.write(TRASH_KEY, keepUnreadable(trash, others));
  } catch {
    // The card's copy stays in the trash, which does no harm once the card is back.
    return isBack;
  }
  if (!isBack && !putBack()) {
    journal.takeBack();
    return false;
  }
  journal.announce();
  return true;
}
