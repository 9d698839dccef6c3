import { useSyncExternalStore } from 'react';
import type { BoardItemId, ThoughtImage } from '../../records/card/boardItem';
import { createDrafts } from '../../storage/createDrafts';
import { type DraftKey, storeDraft } from '../../storage/drafts';
import { whenTurn } from '../../storage/leftDrafts';
import { parseOr } from '../../storage/storedText';
import { createUuid } from '../../utils/createUuid';
import { compressImage } from '../capture/pictures';
import type { ThoughtChange } from '../state/boardDiff';

/**
 * What the user has written about a card but not saved yet: a new thought, and changes of older
 * ones.
 */
export type ThoughtDraft = {
  content: string;
  images: readonly ThoughtImage[];
  /** Changed texts of older thoughts that could not be stored, by the thought's id. */
  edits: Readonly<Record<string, ThoughtEdit>>;
};

/**
 * The text with which the editor was opened, and the changed one. Comparing both tells the changes
 * in this editor from those that another window or form has made since.
 */
export type ThoughtEdit = { opened: string; text: string };

/** The draft of a card. It is kept even if the card disappears from the screen. */
export function useThoughtDraft(itemId: BoardItemId): ThoughtDraft {
  return useSyncExternalStore(subscribe, () => readThoughtDraft(itemId));
}

export function readThoughtDraft(itemId: BoardItemId): ThoughtDraft {
  return read(keyOf(itemId));
}

/**
 * Whether the card has an unsaved new thought. Its button is marked then, so that the user finds it
 * again.
 */
export function useHasThoughtDraft(itemId: BoardItemId): boolean {
  return useSyncExternalStore(subscribe, () => hasNew(readThoughtDraft(itemId)));
}

export function useThoughtEdits(itemId: BoardItemId): ThoughtDraft['edits'] {
  return useSyncExternalStore(subscribe, () => readThoughtDraft(itemId).edits);
}

/** Keeps the changed text of a thought that could not be stored. Without `edit`, it is forgotten. */
export function keepThoughtEdit(itemId: BoardItemId, thoughtId: string, edit?: ThoughtEdit) {
  const { [thoughtId]: kept, ...others } = readThoughtDraft(itemId).edits;
  const edits = edit ? { ...others, [thoughtId]: edit } : others;
  if (edit?.text !== kept?.text) changeThoughtDraft(itemId, () => ({ edits }));
  else store(itemId, readThoughtDraft(itemId));
}

/**
 * Called while the user types, since a page that crashes has no chance to store the text at its
 * end.
 */
export function keepTypedThought(itemId: BoardItemId, thoughtId: string, edit: ThoughtEdit) {
  const draft = readThoughtDraft(itemId);
  store(itemId, { ...draft, edits: { ...draft.edits, [thoughtId]: edit } });
}

/**
 * Changes a draft. `change` gets the newest one, since pictures may arrive while the user goes on
 * writing.
 */
export function changeThoughtDraft(
  itemId: BoardItemId,
  change: (draft: ThoughtDraft) => Partial<ThoughtDraft>,
) {
  const before = readThoughtDraft(itemId);
  keep(keyOf(itemId), { ...before, ...change(before) });
}

/**
 * A new thought that was undone is in its field again, since the user may only want to correct it, until redo brings it
 * back. Of each change, `after` is what was there before.
 */
export function followUndo(
  itemId: BoardItemId,
  changes: readonly ThoughtChange[],
  isRedo: boolean,
) {
  for (const { fields, before, after } of changes) {
    if (fields) continue;
    changeThoughtDraft(itemId, (draft) => {
      if (isRedo) return before?.content === draft.content ? { content: '', images: [] } : {};
      return after && !hasNew(draft) ? { content: after.content, images: after.images ?? [] } : {};
    });
  }
}

/** Adds a picture to a new thought, also if its form was closed meanwhile. Answers false if it can't be shown. */
export async function addThoughtPicture(itemId: BoardItemId, file: File): Promise<boolean> {
  try {
    const image = { id: createUuid(), src: await compressImage(file), name: file.name };
    // A window that was closed may have left the words of the thought.
    readThoughtDraft(itemId);
    await whenTurn();
    changeThoughtDraft(itemId, (draft) => ({ images: [...draft.images, image] }));
    return true;
  } catch (error) {
    console.warn('Failed to add a picture to a thought:', error);
    return false;
  }
}

function store(itemId: BoardItemId, draft: ThoughtDraft) {
  storeDraft(keyOf(itemId), stringifyDraft(draft));
}

const { read, keep, subscribe } = createDrafts(parseDraft, stringifyDraft);

const keyOf = (itemId: BoardItemId): DraftKey => `board-thought-draft:${itemId}`;

const hasNew = ({ content, images }: ThoughtDraft) => content !== '' || images.length > 0;

function parseDraft(text: string | null): ThoughtDraft {
  const stored = parseOr<Partial<ThoughtDraft> | null>(text, null);
  return {
    content: typeof stored?.content === 'string' ? stored.content : '',
    images: Array.isArray(stored?.images) ? stored.images.filter((image) => image?.src) : [],
    edits: stored?.edits ?? {},
  };
}

function stringifyDraft(draft: ThoughtDraft): string | null {
  const isEmpty = !hasNew(draft) && !Object.keys(draft.edits).length;
  return isEmpty ? null : JSON.stringify(draft);
}
