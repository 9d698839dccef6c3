import { type BoardItem, type BoardItemId, getItemThoughts } from '../../records/card/boardItem';
import { keepUnreadable } from '../../records/read/readList';
import { createUuid } from '../../utils/createUuid';
import { idEquals } from '../../utils/taskIdentity';
import { createJournal } from '../createJournal';
import { readTrash, TRASH_KEY } from '../trash';
import { commitBoardChange } from './commitBoardChange';
import { readStoredItems, setStoredItems } from './storedItems';
import { isCardEntry, readTrashedCards } from './trashedCards';

/**
 * Answers whether the card is back on the board. The trash may hold several copies of a card: without
 * `copy`, the newest comes back. If newer words are still somewhere, an older copy becomes a card of
 * its own.
 */
export function restoreBoardItemFromTrash(id: BoardItemId, copy?: BoardItem): boolean {
  const newest = readTrashedCards().get(String(id));
  const trashed = copy ?? newest;
  if (!trashed) return false;
  const isCard = (item: BoardItem) => idEquals(item.id, id);
  const current = readStoredItems().find(isCard) ?? newest;
  const isOwnCard = copy && current && !hasSameWords(copy, current);
  const updatedAt = new Date().toISOString();
  const returning = isOwnCard
    ? { ...copy, id: createUuid(), _boardSync: undefined, updatedAt }
    : { ...trashed, updatedAt };
  const putBack = () =>
    commitBoardChange({
      restoreIds: [returning.id],
      notifyError: false,
      setItems: setStoredItems,
      updateItems: (items) =>
        items.some((item) => idEquals(item.id, returning.id))
          ? items.map((item) => (isCard(item) ? { ...item, updatedAt } : item))
          : [...items, returning],
    }).ok;

  const trash = readTrash();
  const others = trash.filter(
    (entry) =>
      !(isCardEntry(entry) && isCard(entry.content) && hasSameWords(entry.content, trashed)),
  );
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

function hasSameWords(...cards: [BoardItem, BoardItem]): boolean {
  const [words, others] = cards.map((card) => {
    const { content, filename, sourceUrl, metadata } = card;
    const thoughts = getItemThoughts(card).map(({ content, images }) => [content, images]);
    return JSON.stringify([content, filename, sourceUrl, metadata?.title, thoughts]);
  });
  return words === others;
}
