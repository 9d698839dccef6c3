/*
 * Picks the board's cards out of a trash that also holds other entries.
 */
import { type BoardItem, cardsById, type TrashEntry } from '../../records/card/boardItem';
import { BOARD_KEY } from '../../utils/boardSync';
import { readTrash } from '../trash';

/** The newest copy of each card in the trash. */
export function readTrashedCards(): ReadonlyMap<string, BoardItem> {
  // Reversed, so that the copy nearest the front of the trash comes last.
  const cards = readTrash().filter(isCardEntry).toReversed();
  return cardsById(cards.map(({ content }) => content));
}

export function isCardEntry(entry: TrashEntry): entry is TrashEntry<BoardItem> {
  return entry.sourceKey === BOARD_KEY && Boolean(entry.content);
}
