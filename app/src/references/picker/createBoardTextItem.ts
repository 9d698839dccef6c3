import type { BoardItem } from '../../records/card/boardItem';
import { createTextCard } from '../../records/card/createTextCard';
import { readStoredItems, setStoredItems } from '../../storage/board/storedItems';
import { createUuid } from '../../utils/createUuid';

/** Returns the card with this text, and creates it if there is none. Throws if it can't be stored. */
export function createBoardTextItem(text: string): BoardItem | null {
  const card = createTextCard(text, { id: createUuid() });
  if (!card) return null;
  const wanted = textOf(card);
  const known = readStoredItems().find((item) => item.type === 'text' && textOf(item) === wanted);
  if (!known) setStoredItems((items) => [card, ...items]);
  return known ?? card;
}

function textOf({ content }: BoardItem): string {
  // Programs outside may have stored a number as the text.
  return String(content).trim().toLowerCase();
}
