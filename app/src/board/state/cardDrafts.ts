import type { BoardItem, BoardItemId } from '../../records/card/boardItem';
import { readDraft, storeDraft } from '../../storage/drafts';
import { parseOr } from '../../storage/storedText';
import type { CardForm } from './cardEdits';

/** A card with the form that was opened for it, and what was typed since. */
export type CardDraft = { item: BoardItem; opened: CardForm; form: CardForm };

const KEY = 'board-card-drafts';
const drafts = new Map<string, CardDraft>(Object.entries(parseOr(readDraft(KEY), null) ?? {}));

/** What could not be stored of this card, or of any one for null. */
export function findCardDraft(itemId: BoardItemId | null): CardDraft | null {
  const [first = null] = drafts.values();
  return itemId === null ? first : (drafts.get(String(itemId)) ?? null);
}

/** Whatever becomes of the board on the screen. Null forgets it. */
export function keepCardDraft(itemId: BoardItemId, draft: CardDraft | null) {
  if (draft) drafts.set(String(itemId), draft);
  else if (!drafts.delete(String(itemId))) return;
  storeDraft(KEY, drafts.size ? JSON.stringify(Object.fromEntries(drafts)) : null);
}
