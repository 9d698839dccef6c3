import { type SyntheticEvent, useMemo, useState } from 'react';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import {
  BOARD_ORIGINAL_NOTE,
  type BoardItem,
  type BoardItemId,
  type BoardThought,
  type ThoughtImage,
} from '../../records/card/boardItem';
import { getCardLink } from '../../records/card/linkFacts';
import type { PlaySound } from '../../services/useSound';
import { createUuid } from '../../utils/createUuid';
import { idEquals } from '../../utils/taskIdentity';
import type { CardEditForm } from '../boardProps';
import { applyCardForm, applyThought, type CardForm, openCardForm } from './cardEdits';
import type { useBoardHistory } from './useBoardHistory';
import type { StoredBoardState } from './useStoredBoard';

type CardEditingOptions = {
  board: Pick<StoredBoardState, 'items' | 'setItems'>;
  history: Pick<ReturnType<typeof useBoardHistory>, 'recordEdit'>;
  /** The card has another link than before. */
  onNewLink: (item: BoardItem) => void;
  playSound: PlaySound;
};

type Editing = { item: BoardItem; opened: CardForm; form: CardForm };

/** The form of the one card that is being edited, and the thoughts of all cards. */
export function useCardEditing({ board, history, onNewLink, playSound }: CardEditingOptions) {
  const [editing, edit] = useState<Editing | null>(null);
  const change = (next: (form: CardForm) => Partial<CardForm>) =>
    edit((current) => current && { ...current, form: { ...current.form, ...next(current.form) } });

  const functions = useStableFunctions({
    setEditTitle: (title: string) => change(() => ({ title })),
    setEditText: (text: string) => change(() => ({ text })),
    setEditNote: (note: string) => change(() => ({ note })),
    setEditSourceUrl: (sourceUrl: string) => change(() => ({ sourceUrl })),
    setEditThoughts: (next: Parameters<CardEditForm['setEditThoughts']>[0]) =>
      change(({ thoughts }) => ({ thoughts: next instanceof Function ? next(thoughts) : next })),
    /** By the id that the thought's field carries. */
    changeThought(id: string | undefined, content: string) {
      if (id === BOARD_ORIGINAL_NOTE) return change(() => ({ note: content }));
      change(({ thoughts }) => ({
        thoughts: thoughts.map((thought) =>
          thought.id === id ? { ...thought, content } : thought,
        ),
      }));
    },

    onStartEditing(event: SyntheticEvent, item: BoardItem) {
      event.stopPropagation();
      const form = openCardForm(item);
      edit({ item, opened: form, form });
    },
    onCancelEdit: () => edit(null),
    onSaveEdit(event?: SyntheticEvent) {
      event?.preventDefault();
      if (!editing) return;
      const { item, opened, form } = editing;
      const isChanged = JSON.stringify(form) !== JSON.stringify(opened);
      const now = new Date().toISOString();
      const saved =
        isChanged &&
        changeCard(item.id, (card) => applyCardForm(card, opened, form, now), MISSING_ITEM);
      if (isChanged && !saved) return;
      edit(null);
      if (!saved) return;
      history.recordEdit(saved.before, saved.after);
      const link = getCardLink(saved.after.content);
      if (form.text !== opened.text && link && link !== getCardLink(saved.before.content)) {
        onNewLink(saved.after);
      }
      playSound('save');
    },

    onSaveThought(
      itemId: BoardItemId,
      thoughtId: string | null,
      text: string,
      images?: readonly ThoughtImage[],
    ): boolean {
      if (thoughtId === null && !text.trim() && !images?.length) return false;
      if (!board.items.some(({ id }) => idEquals(id, itemId))) return false;
      const stamps = { now: new Date().toISOString(), newId: createUuid() };
      const saved = changeCard(
        itemId,
        (card) => applyThought(card, thoughtId, text, images, stamps),
        'The item or thought no longer exists.',
      );
      if (!saved) return false;
      history.recordEdit(saved.before, saved.after, thoughtId === null);
      playSound('save');
      return true;
    },
  });

  /** Answers null when it could not be stored, and the user was told so. */
  function changeCard(
    itemId: BoardItemId,
    update: (card: BoardItem) => BoardItem | null,
    missing: string,
  ) {
    let saved: { before: BoardItem; after: BoardItem } | null = null;
    const isSaved = board.setItems((items) => {
      const place = items.findIndex(({ id }) => idEquals(id, itemId));
      const before = items[place];
      const after = before && update(before);
      if (!after) throw new Error(missing);
      saved = { before, after };
      return items.with(place, after);
    });
    return isSaved ? (saved as { before: BoardItem; after: BoardItem } | null) : null;
  }

  const editedItem = editing?.item ?? null;
  // Another window may delete the card: what was written in it stays in sight.
  const shownItems = useMemo(() => {
    const isGone = editedItem && !board.items.some(({ id }) => idEquals(id, editedItem.id));
    return isGone ? [editedItem, ...board.items] : board.items;
  }, [editedItem, board.items]);

  const { changeThought, onStartEditing, onCancelEdit, onSaveEdit, onSaveThought } = functions;
  return {
    editedItem,
    shownItems,
    editForm: useEditForm(functions, editing?.form ?? CLOSED),
    idleForm: useEditForm(functions, CLOSED),
    changeThought,
    onStartEditing,
    onCancelEdit,
    onSaveEdit,
    onSaveThought,
  };
}

type Setters = Pick<CardEditForm, Extract<keyof CardEditForm, `set${string}`>>;

function useEditForm(setters: Setters, form: CardForm): CardEditForm {
  return useMemo(() => {
    const { setEditText, setEditTitle, setEditNote, setEditThoughts, setEditSourceUrl } = setters;
    const { text, title, note, thoughts, sourceUrl } = form;
    return {
      ...{ setEditText, setEditTitle, setEditNote, setEditThoughts, setEditSourceUrl },
      editText: text,
      editTitle: title,
      editNote: note,
      editThoughts: thoughts,
      editSourceUrl: sourceUrl,
    };
  }, [setters, form]);
}

const MISSING_ITEM = 'The item no longer exists.';
const NO_THOUGHTS: readonly BoardThought[] = [];
const CLOSED: CardForm = { text: '', title: '', note: '', thoughts: NO_THOUGHTS, sourceUrl: '' };
