import type { BoardItem, BoardItemId } from '../../records/card/boardItem';
import { readDraft, storeDraft } from '../../storage/drafts';
import { listenToDrafts } from '../../storage/leftDrafts';
import { parseOr } from '../../storage/storedText';
import { applyCardForm, type CardDraft, type CardForm, openCardForm } from './cardEdits';

const KEY = 'board-card-drafts';
/**
 * What is typed is stored at most this often, since the draft holds the whole card, which may
 * contain a picture of a megabyte.
 */
const TYPING_PAUSE_MS = 300;

const drafts = readKept();
const listeners = new Set<(before: CardDraft | null) => void>();
let typed: CardDraft | null = null;
let timer: number | undefined;

/** The draft that was kept of this card or, for null, the first draft of any card. */
export function findCardDraft(itemId: BoardItemId | null): CardDraft | null {
  const [first = null] = drafts.values();
  return itemId === null ? first : (drafts.get(String(itemId)) ?? null);
}

/**
 * Keeps the draft of a card that could not be stored, even if the board is closed or the page
 * reloaded. Null forgets the draft.
 */
export function keepCardDraft(itemId: BoardItemId, draft: CardDraft | null) {
  clearTimeout(timer);
  timer = undefined;
  const wasTyped = typed !== null;
  typed = null;
  const before = drafts.get(String(itemId)) ?? null;
  if (draft) drafts.set(String(itemId), draft);
  else if (!drafts.delete(String(itemId)) && !wasTyped) return;
  store(drafts);
  for (const listener of listeners) listener(before);
}

/**
 * Called while the user types, since a page that crashes has no chance to store the form at its
 * end.
 */
export function keepTypedForm(draft: CardDraft) {
  typed = draft;
  timer ??= window.setTimeout(storeTyped, TYPING_PAUSE_MS);
}

/**
 * Calls back when a draft was kept or forgotten, with the draft of that card before. Null says that there
 * was none, also when the drafts of a page that crashed were found.
 */
export function listenToCardDrafts(onChange: (before: CardDraft | null) => void): () => void {
  listeners.add(onChange);
  const stop = listenToDrafts(() => {
    if (drafts.size || typed) return;
    for (const [itemId, draft] of readKept()) drafts.set(itemId, draft);
    if (drafts.size) onChange(null);
  });
  return () => {
    listeners.delete(onChange);
    stop();
  };
}

function storeTyped() {
  timer = undefined;
  if (typed) store(new Map(drafts).set(String(typed.item.id), typed));
}

function store(kept: ReadonlyMap<string, CardDraft>) {
  storeDraft(KEY, kept.size ? JSON.stringify(Object.fromEntries(kept)) : null);
}

function readKept(): Map<string, CardDraft> {
  return parseDrafts(readDraft(KEY, joinDrafts));
}

function parseDrafts(text: string | null): Map<string, CardDraft> {
  return new Map(Object.entries(parseOr(text, null) ?? {}));
}

/** If two windows have left the same card half-edited, the words of both stay. */
function joinDrafts(one: string, other: string): string {
  const drafts = parseDrafts(one);
  for (const [itemId, draft] of parseDrafts(other)) {
    const first = drafts.get(itemId);
    drafts.set(itemId, first ? { ...first, form: joinForms(first, draft) } : draft);
  }
  return JSON.stringify(Object.fromEntries(drafts));
}

function joinForms(first: CardDraft, second: CardDraft): CardForm {
  const now = new Date().toISOString();
  const apply = (card: BoardItem, { opened, form }: CardDraft) =>
    applyCardForm(card, opened, form, now);
  return openCardForm([first, second].reduce(apply, first.item));
}
