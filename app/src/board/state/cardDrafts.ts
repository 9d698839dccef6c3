import type { BoardItem, BoardItemId } from '../../records/card/boardItem';
import { listenToDrafts, readDraft, storeDraft } from '../../storage/drafts';
import { parseOr } from '../../storage/storedText';
import type { CardForm } from './cardEdits';

/** A card with the form that was opened for it, and what was typed since. */
export type CardDraft = { item: BoardItem; opened: CardForm; form: CardForm };

const KEY = 'board-card-drafts';
/** A card may hold a picture of a megabyte, too much to write with each letter. */
const TYPING_PAUSE_MS = 300;

const drafts = readKept();
let typed: CardDraft | null = null;
let timer: number | undefined;

/** What could not be stored of this card, or of any one for null. */
export function findCardDraft(itemId: BoardItemId | null): CardDraft | null {
  const [first = null] = drafts.values();
  return itemId === null ? first : (drafts.get(String(itemId)) ?? null);
}

/** Whatever becomes of the board on the screen. Null forgets it. */
export function keepCardDraft(itemId: BoardItemId, draft: CardDraft | null) {
  clearTimeout(timer);
  timer = undefined;
  const wasTyped = typed !== null;
  typed = null;
  if (draft) drafts.set(String(itemId), draft);
  else if (!drafts.delete(String(itemId)) && !wasTyped) return;
  store(drafts);
}

/** While somebody types, for the page may end without another word, as when it crashes. */
export function keepTypedForm(draft: CardDraft) {
  typed = draft;
  timer ??= window.setTimeout(storeTyped, TYPING_PAUSE_MS);
}

/** Calls back when a page was found that crashed while a card was edited. */
export function listenToCardDrafts(onFound: () => void): () => void {
  return listenToDrafts(() => {
    if (drafts.size || typed) return;
    for (const [itemId, draft] of readKept()) drafts.set(itemId, draft);
    if (drafts.size) onFound();
  });
}

function storeTyped() {
  timer = undefined;
  if (typed) store(new Map(drafts).set(String(typed.item.id), typed));
}

function store(kept: ReadonlyMap<string, CardDraft>) {
  storeDraft(KEY, kept.size ? JSON.stringify(Object.fromEntries(kept)) : null);
}

function readKept(): Map<string, CardDraft> {
  return new Map(Object.entries(parseOr(readDraft(KEY), null) ?? {}));
}
