import {
  type SyntheticEvent,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
  useSyncExternalStore,
} from 'react';
import { usePageLeave } from '../../hooks/usePageLeave';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import {
  BOARD_ORIGINAL_NOTE,
  type BoardItem,
  type BoardItemId,
  type BoardThought,
  type ThoughtImage,
} from '../../records/card/boardItem';
import { getCardLink } from '../../records/card/linkFacts';
import { isTaken } from '../../services/referencePreviews';
import type { PlaySound } from '../../services/useSound';
import { commitBoardChange } from '../../storage/board/commitBoardChange';
import { readTrashedCards } from '../../storage/board/trashedCards';
import { createUuid } from '../../utils/createUuid';
import { idEquals } from '../../utils/taskIdentity';
import { isComposing } from '../../writing/caret';
import type { CardEditForm } from '../cardProps';
import { findCardDraft, keepCardDraft, keepTypedForm, listenToCardDrafts } from './cardDrafts';
import {
  applyCardForm,
  applyThought,
  type CardDraft,
  type CardForm,
  keepWrittenThoughts,
  mergeCardForm,
  openCardForm,
  readTexts,
  withoutEmptied,
} from './cardEdits';
import { keepHeldCard, listenToReleases, useHeldCards } from './heldCards';
import type { BoardHistory } from './useBoardHistory';
import type { StoredBoardState } from './useStoredBoard';

type CardEditingOptions = {
  board: Pick<StoredBoardState, 'items' | 'setItems' | 'activeTab'>;
  history: Pick<BoardHistory, 'recordEdit'>;
  /** Called when an edited card was stored with another link than before. */
  onNewLink: (item: BoardItem) => void;
  playSound: PlaySound;
  /** The only card of a preview; null on the board itself. */
  previewItemId: BoardItemId | null;
};

/**
 * Edits cards and their thoughts. Only one card at a time has an open form. Whatever closes the
 * form stores what was typed, but Escape takes back what was typed since the caret came to its text.
 * If storing fails, the form stays open.
 */
export function useCardEditing({
  board,
  history,
  onNewLink,
  playSound,
  previewItemId,
}: CardEditingOptions) {
  const [editing, show] = useState(() => findCardDraft(previewItemId));
  // Up to date even between two renders, since the page may be closed right after a key was
  // pressed.
  const latest = useRef(editing);
  const edit = (next: CardDraft | null) => {
    latest.current = next;
    show(next);
  };
  const change = (next: (form: CardForm) => Partial<CardForm>) => {
    const { current } = latest;
    if (!current) return;
    const changed = { ...current, form: { ...current.form, ...next(current.form) } };
    edit(changed);
    keepTypedForm(changed);
  };

  const functions = useStableFunctions({
    setEditTitle: (title: string) => change(() => ({ title })),
    setEditText: (text: string) => change(() => ({ text })),
    setEditNote: (note: string) => change(() => ({ note })),
    setEditSourceUrl: (sourceUrl: string) => change(() => ({ sourceUrl })),
    setEditThoughts: (next: Parameters<CardEditForm['setEditThoughts']>[0]) =>
      change(({ thoughts }) => ({ thoughts: next instanceof Function ? next(thoughts) : next })),
    /** Changes a thought in the form. Its id is the one that its text field carries. */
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
      if (!finish())
        return void (latest.current && isTaken('board:locate', latest.current.item.id));
      const opened = openCardForm(item);
      edit(findCardDraft(item.id) ?? { item, opened, form: opened });
    },
    onCancelEdit() {
      const { current } = latest;
      if (current) edit({ ...current, form: current.first ?? current.opened });
      finish();
    },
    onKeepEdit() {
      const { current } = latest;
      if (current) edit({ ...current, first: withoutEmptied(current.opened, current.form) });
      keep();
    },
    onSaveEdit(event?: SyntheticEvent) {
      event?.preventDefault();
      finish();
    },

    closeReleased(ids: readonly BoardItemId[]) {
      if (ids.some((id) => idEquals(id, latest.current?.item.id))) finish();
    },

    /**
     * A preview shows the same cards as the board behind it. What it could not store stays in sight there,
     * and what it did store is not stored again.
     */
    followDraft(before: CardDraft | null) {
      const { current } = latest;
      const draft = findCardDraft(current?.item.id ?? previewItemId);
      if (current === before || (draft && current && isUntouched(current))) edit(draft);
    },

    onSaveThought(
      itemId: BoardItemId,
      thoughtId: string | null,
      text: string,
      images?: readonly ThoughtImage[],
    ): boolean {
      if (thoughtId === null && !text.trim() && !images?.length) return false;
      const stamps = { now: new Date().toISOString(), newId: createUuid() };
      const saved = changeCard(
        itemId,
        (card) => applyThought(card, thoughtId, text, images, stamps),
        'The item or thought no longer exists.',
      );
      if (!saved) return false;
      record(saved, thoughtId === null);
      return true;
    },
  });

  /**
   * Stores the form and closes it. Returns false if it could not be stored; the user was told so
   * then.
   */
  function finish(): boolean {
    const { current } = latest;
    if (!current) return true;
    const isStored = store(current);
    keepCardDraft(current.item.id, isStored ? null : current);
    if (isStored) edit(null);
    return isStored;
  }

  /** Stores the form and leaves it open. */
  function keep() {
    const { current } = latest;
    if (!current || isUntouched(current)) return;
    const { item, opened, form } = current;
    const written = withoutEmptied(opened, form);
    const isStored = store({ ...current, form: written }, false);
    if (isStored) {
      // Without the words of other windows, or else these would be merged once more the next time.
      const card = applyCardForm(item, opened, written, new Date().toISOString());
      edit({
        first: opened,
        ...current,
        item: card,
        opened: openCardForm(card),
        stored: written,
      });
    }
    keepCardDraft(item.id, isStored ? null : current);
  }

  /** Answers false if the form could not be stored. */
  function store(draft: CardDraft, isHeard?: boolean): boolean {
    const { item, opened, form } = draft;
    if (isUntouched(draft) || readTexts(form) === readTexts(opened)) return true;
    const now = new Date().toISOString();
    const update = (card: BoardItem) => applyCardForm(card, opened, form, now);
    const saved = changeCard(item.id, update, MISSING_ITEM, item);
    if (!saved) return false;
    record(saved, false, isHeard);
    const link = getCardLink(saved.after.content);
    if (form.text !== opened.text && link && link !== getCardLink(saved.before.content)) {
      onNewLink(saved.after);
    }
    return true;
  }

  /** Whoever goes on writing, or only looks at another window, hears and sees nothing of it. */
  function record({ before, after }: CardChange, isSilent = false, isHeard = document.hasFocus()) {
    history.recordEdit(before, after, isSilent || !isHeard);
    if (isHeard) playSound('save');
  }

  usePageLeave(finish, keep);
  useEffect(() => listenToCardDrafts(functions.followDraft), [functions]);
  useEffect(() => listenToReleases(functions.closeReleased), [functions]);

  /** Changes one stored card. Returns null if it could not be stored; the user was told so then. */
  function changeCard(
    itemId: BoardItemId,
    update: (card: BoardItem) => BoardItem | null,
    missing: string,
    held = readTrashedCards().get(String(itemId)),
  ) {
    let saved: CardChange | null = null;
    const isThere = board.items.some(({ id }) => idEquals(id, itemId));
    if (!isThere && held && !bringBack(held)) return null;
    const isSaved = board.setItems((items) => {
      const place = items.findIndex(({ id }) => idEquals(id, itemId));
      const before = items[place];
      const after = before && update(before);
      if (!after) throw new Error(missing);
      saved = { before, after };
      return items.with(place, after);
    });
    return isSaved ? (saved as CardChange | null) : null;
  }

  /** Puts a card back that was deleted elsewhere while the user typed into it. */
  function bringBack(card: BoardItem): boolean {
    const isCard = ({ id }: BoardItem) => idEquals(id, card.id);
    return commitBoardChange({
      setItems: board.setItems,
      updateItems: (items) => (items.some(isCard) ? [...items] : [card, ...items]),
    }).ok;
  }

  const editedItem = editing?.item ?? null;
  const editedId = editedItem?.id;
  const isUnsaved = useSyncExternalStore(
    listenToCardDrafts,
    () => editedItem !== null && findCardDraft(editedItem.id) !== null,
  );
  // Another window or device may delete the card or one of its thoughts, or move it to another tab: what
  // the user is writing there stays visible.
  const { items, activeTab } = board;
  const followCard = useEffectEvent(() => {
    const { current } = latest;
    const card = current && items.find(({ id }) => idEquals(id, current.item.id));
    if (!card || card === current.item || isComposing()) return;
    const { opened, form, first } = current;
    const item = keepWrittenThoughts(card, opened, form);
    const stored = openCardForm(item);
    if (readTexts(stored) === readTexts(opened)) return;
    const merge = (written: CardForm) => mergeCardForm(item, opened, written);
    edit({
      item,
      opened: stored,
      form: isUntouched(current) ? stored : merge(form),
      // Escape still takes back what was typed here, and nothing of what the other window wrote.
      first: first && merge(first),
    });
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: the form shows what is stored, and what was typed since.
  useLayoutEffect(() => followCard(), [items, editing]);

  const heldCards = useHeldCards();
  const shownItems = useMemo(() => {
    const held = heldCards.reduce((shown, card) => keepHeldCard(shown, card, activeTab), items);
    // What was stored meanwhile stays, too: another window may delete the card in mid-sentence.
    if (!editing || (isUntouched(editing) && !editing.first)) return held;
    const { item, opened, form } = editing;
    const shown = keepHeldCard(held, item, activeTab);
    const place = shown.findIndex(({ id }) => idEquals(id, item.id));
    const card = shown[place] ?? item;
    const kept = keepWrittenThoughts(card, opened, form);
    return kept === card ? shown : shown.with(place, kept);
  }, [editing, heldCards, items, activeTab]);

  const writtenIds = useMemo(
    () => new Set([editedId, ...heldCards.map(({ id }) => id)]),
    [editedId, heldCards],
  );

  const { changeThought, onStartEditing, onKeepEdit, onCancelEdit, onSaveEdit, onSaveThought } =
    functions;
  return {
    editedItem,
    isUnsaved,
    shownItems,
    /** The cards that somebody is writing in, or adds a thought to. */
    writtenIds,
    editForm: useEditForm(functions, editing?.form ?? CLOSED),
    changeThought,
    onStartEditing,
    onKeepEdit,
    onCancelEdit,
    onSaveEdit,
    onSaveThought,
  };
}

/**
 * Stores and closes the form when its card is no longer shown, for example after a change of the
 * tab.
 */
export function useLeftForm(
  { editedItem, onSaveEdit }: Pick<ReturnType<typeof useCardEditing>, 'editedItem' | 'onSaveEdit'>,
  items: readonly BoardItem[],
) {
  const isLeft = editedItem !== null && !items.some(({ id }) => idEquals(id, editedItem.id));
  useEffect(() => {
    if (isLeft) onSaveEdit();
  }, [isLeft, onSaveEdit]);
}

type CardChange = { before: BoardItem; after: BoardItem };

/** Whether the user has typed nothing that is not stored yet. */
const isUntouched = ({ opened, form, stored }: CardDraft) => form === opened || form === stored;

type Setters = Pick<CardEditForm, Extract<keyof CardEditForm, `set${string}`>>;

function useEditForm(setters: Setters, form: CardForm): CardEditForm {
  return useMemo(() => {
    const { setEditText, setEditTitle, setEditNote, setEditThoughts, setEditSourceUrl } = setters;
    const { text, title, note, thoughts, sourceUrl } = form;
    return {
      editText: text,
      setEditText,
      editTitle: title,
      setEditTitle,
      editNote: note,
      setEditNote,
      editThoughts: thoughts,
      setEditThoughts,
      editSourceUrl: sourceUrl,
      setEditSourceUrl,
    };
  }, [setters, form]);
}

const MISSING_ITEM = 'The item no longer exists.';
const NO_THOUGHTS: readonly BoardThought[] = [];
const CLOSED: CardForm = { text: '', title: '', note: '', thoughts: NO_THOUGHTS, sourceUrl: '' };
