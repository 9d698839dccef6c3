import type { BoardItemId } from '../../records/card/boardItem';
import { idEquals } from '../../utils/taskIdentity';
import { readTrash, TRASH_KEY } from '../trash';
import { writeStorageList } from '../writeStorageList';
import { commitBoardChange } from './commitBoardChange';
import { setStoredItems } from './storedItems';
import { isCardEntry, readTrashedCards } from './trashedCards';

/** Answers whether the card is back on the board. */
export function restoreBoardItemFromTrash(id: BoardItemId): boolean {
  const trashed = readTrashedCards().get(String(id));
  if (!trashed) return false;
  const updatedAt = new Date().toISOString();
  const { ok } = commitBoardChange({
    restoreIds: [id],
    notifyError: false,
    setItems: setStoredItems,
    updateItems: (items) =>
      items.some((item) => idEquals(item.id, id))
        ? items.map((item) => (idEquals(item.id, id) ? { ...item, updatedAt } : item))
        : [...items, { ...trashed, updatedAt }],
  });
  if (!ok) return false;
  try {
    writeStorageList(
      TRASH_KEY,
      readTrash().filter((entry) => !(isCardEntry(entry) && idEquals(entry.content.id, id))),
    );
  } catch {
    // The card is back; its copy in the trash does no harm.
  }
  return true;
}
