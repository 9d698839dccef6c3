import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { addUndo, loseUndos, withUndoSequence } from '../../hooks/useIsLatestUndo';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import type { BoardItem, BoardItemId } from '../../records/card/boardItem';
import type { PlaySound } from '../../services/useSound';
import { useUndoKey } from '../../services/useUndoKey';
import { idEquals } from '../../utils/taskIdentity';
import { followUndo } from '../thoughts/thoughtDrafts';
import { type BoardDiff, diffBoardItems } from './boardDiff';
import {
  applyHistoryEntry,
  type BoardSnapshot,
  type BoardUndoEntry,
  createBoardFieldChange,
  type FieldChangeEntry,
  isEmptyChange,
  isSameBoard,
  readBoardSnapshot,
} from './boardHistory';
import type { ArchiveBatch } from './revertArchiveBatch';
import type { BoardDialogs } from './useBoardDialogs';
import type { StoredBoardState } from './useStoredBoard';

export type BoardHistory = ReturnType<typeof useBoardHistory>;

type HistoryOptions = {
  board: Pick<
    StoredBoardState,
    'items' | 'setItems' | 'userTabs' | 'archivedTabs' | 'setActiveTab'
  >;
  playSound: PlaySound;
  showToast: BoardDialogs['showToast'];
  surfaceRef: RefObject<Element | null>;
  /** Takes the text of an undone card back into the composer, until redo sends it again. */
  followSentText: (text: string, isRedo: boolean) => void;
};

const TOAST_MS = 5000;

/**
 * Undo and redo for changes of the board, and the message that offers them. Recorded are deletions, edits,
 * new cards and thoughts, pins, ticked lines, archiving, and all that changes tabs but dragging them. The place of a
 * tab is as easily changed back by hand, and the details that a link's site gives are nothing that the user did.
 */
export function useBoardHistory({
  board: { items, setItems, userTabs, archivedTabs, setActiveTab },
  playSound,
  showToast,
  surfaceRef,
  followSentText,
}: HistoryOptions) {
  const { t } = useTranslation();
  const [undos, undoStack, setUndos] = useStack();
  const [redos, redoStack, setRedos] = useStack();
  const [toast, setToast] = useState({ isShown: false });
  const lastBoard = useRef<BoardSnapshot>(null);

  const functions = useStableFunctions({
    recordDeletion(items: readonly BoardItem[]) {
      if (items.length) record({ items, timestamp: Date.now() });
    },
    /** Expects the board and the chosen tab as they were before the change. */
    recordTabChange(before: BoardSnapshot, activeTab: string) {
      const entry = createBoardFieldChange(readBoardSnapshot(), before);
      if (isEmptyChange(entry)) return;
      record({ ...entry, operation: 'partition' as const, activeTab });
    },
    /** To be called once the card is stored. `sentText` is what the composer held. */
    recordNewCard(id: BoardItemId, sentText?: string) {
      const card = readBoardSnapshot().items.find((item) => idEquals(item.id, id));
      if (card) recordChanges(diffBoardItems([card], []), true, sentText);
    },
    recordEdit(before: BoardItem, after: BoardItem, silent = false) {
      const changes = diffBoardItems([after], [before]);
      if (changes.length || silent) recordChanges(changes, silent);
    },
    recordArchiving(batch: ArchiveBatch) {
      record({ kind: 'archive-items', ...batch, timestamp: Date.now() });
    },
    handleUndoAction: () => move(undoStack, setUndos, redoStack, setRedos),
    handleRedoAction: () => move(redoStack, setRedos, undoStack, setUndos),
    setShowUndoToast: (isShown: boolean) => setToast({ isShown }),
  });

  function recordChanges(changes: BoardDiff, silent: boolean, sentText?: string) {
    record({
      kind: 'field-change',
      changes,
      partitions: {},
      silent,
      sentText,
      timestamp: Date.now(),
    });
  }

  function record(entry: BoardUndoEntry) {
    setRedos([]);
    setUndos(addUndo(undoStack.current, entry));
    setToast({ isShown: !isSilent(entry) });
  }

  function move(
    from: typeof undoStack,
    setFrom: typeof setUndos,
    to: typeof undoStack,
    setTo: typeof setUndos,
  ) {
    const isRedo = from === redoStack;
    const [entry, ...older] = from.current;
    if (!entry) return;
    const before = readBoardSnapshot();
    if (!applyHistoryEntry(entry, setItems)) return;
    const after = readBoardSnapshot();
    setFrom(older);
    const change = createBoardFieldChange(after, before);
    if (isEmptyChange(change)) {
      // Nothing was changed back: another window has changed the same fields since, and its change
      // is kept.
      setToast(({ isShown }) => ({ isShown: isShown && redoStack.current.length > 0 }));
      return showToast(t('pasteBoard.actions.changedSince'));
    }
    for (const card of change.changes) {
      if (card.fields) followUndo(card.id, card.thoughts, isRedo);
    }
    const { activeTab, operation, silent, sentText } =
      entry.kind === 'field-change' ? entry : NO_DETAILS;
    const isCardMoved = change.changes.some(({ fields }) => !fields);
    if (activeTab !== undefined) setActiveTab(activeTab);
    if (sentText) followSentText(sentText, isRedo);
    const inverse = { ...change, operation, silent, sentText };
    lastBoard.current = after;
    setTo([withUndoSequence(inverse), ...to.current]);
    // A card never comes or goes without a message. A message that is shown stays, since a phone has no other way to
    // redo what its button has undone.
    setToast(({ isShown }) => ({ isShown: isShown || !silent || isCardMoved }));
    playSound('success');
  }

  const expire = useEffectEvent(() => {
    if (!redoStack.current.length || !lastBoard.current) return;
    if (!isSameBoard(lastBoard.current, readBoardSnapshot())) setRedos([]);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: an undone change can be made again only until the board is changed in any window.
  useEffect(() => expire(), [items, userTabs, archivedTabs]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each change of the history shows the message for its full time.
  useEffect(() => {
    if (!toast.isShown) return;
    const timer = setTimeout(() => setToast({ isShown: false }), TOAST_MS);
    return () => clearTimeout(timer);
  }, [toast, undos]);

  useEffect(() => () => loseUndos(undoStack.current), [undoStack]);

  // Holding the key down undoes one change only.
  const once = (act: () => void) => (event: KeyboardEvent) => event.repeat || act();
  useUndoKey(surfaceRef, undoStack, once(functions.handleUndoAction), {
    stackRef: redoStack,
    act: once(functions.handleRedoAction),
  });

  const [newest] = undos;
  const { handleUndoAction, handleRedoAction, setShowUndoToast, ...recorders } = functions;
  const undoToast = {
    // A change in another window may have emptied the list of changes that can be made again.
    showUndoToast: toast.isShown && undos.length + redos.length > 0,
    setShowUndoToast,
    count: newest && !newest.kind ? newest.items.length : 0,
    message: describe(newest, redos.length > 0),
    handleUndoAction,
    handleRedoAction,
    canUndo: undos.length > 0,
    canRedo: redos.length > 0,
  };
  return { ...recorders, undoToast, newestChange: newest?.undoSequence };

  function describe(newest: BoardUndoEntry | undefined, isUndone: boolean): string {
    if (isUndone) return t('pasteBoard.actions.undone');
    if (newest?.kind === 'field-change') {
      const isTabChange = newest.operation === 'partition';
      return t(`pasteBoard.actions.${isTabChange ? 'partitionChanged' : 'edited'}`);
    }
    if (newest?.kind) {
      const isArchived = newest.archiveAt !== null;
      return t(`pasteBoard.actions.${isArchived ? 'itemsArchived' : 'itemsMovedBack'}`);
    }
    return t('pasteBoard.actions.deletedCount', { count: newest?.items.length ?? 0 });
  }
}

const NO_DETAILS: Pick<FieldChangeEntry, 'activeTab' | 'operation' | 'silent' | 'sentText'> = {};

const isSilent = (entry: BoardUndoEntry) => entry.kind === 'field-change' && entry.silent === true;

/**
 * A list of changes, newest first. The ref is up to date even between two renders, when a key may
 * be pressed.
 */
function useStack() {
  const [entries, show] = useState<readonly BoardUndoEntry[]>([]);
  const stack = useRef(entries);
  const set = (next: readonly BoardUndoEntry[]) => {
    stack.current = next;
    show(next);
  };
  return [entries, stack, set] as const;
}
