/*
 * Turns the stored cards, the view, the history, the dialogs and the selection into one set of
 * actions for single cards and for several at once. Edits go through one helper and deletions
 * through another, and both reach the history only after the store has accepted the change.
 * Deleting a referenced card or the selection takes two steps: one action opens a dialog, and its
 * confirming action does the work.
 */
import { useTranslation } from 'react-i18next';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import { isItemInArchive } from '../../records/card/boardArchive';
import type { BoardItem, BoardItemId } from '../../records/card/boardItem';
import { ALL_TAB_ID } from '../../records/card/boardTabs';
import { getBoardItemWords } from '../../records/card/getBoardItemText';
import { getItemPartition, isItemInPartition } from '../../records/card/itemPartition';
import { buildBoardPermalink } from '../../records/reference/tavrin-permalinks';
import { copyText } from '../../services/copyText';
import { deleteCards } from '../../services/deleteCards';
import { countBoardItemReferences } from '../../services/storedReferences';
import type { PlaySound } from '../../services/useSound';
import { idEquals } from '../../utils/taskIdentity';
import type { BoardCardProps } from '../cardProps';
import { releaseCards } from './heldCards';
import { toggleChecklistLine } from './toggleChecklistLine';
import type { BoardDialogs } from './useBoardDialogs';
import type { BoardHistory } from './useBoardHistory';
import type { BoardViewState } from './useBoardView';
import type { Selection } from './useSelection';
import type { StoredBoardState } from './useStoredBoard';

export type CardOperations = ReturnType<typeof useCardOperations>;

/**
 * `prepare` remembers the cards that are there now, and returns a function that deletes them later.
 * `true` deletes them at once.
 */
type ClearAll = {
  (mode: 'prepare'): false | (() => boolean);
  (mode: true): boolean;
};

type CardOperationOptions = {
  board: StoredBoardState;
  view: BoardViewState;
  history: BoardHistory;
  dialogs: BoardDialogs;
  selection: Selection;
  leaveCard: (id: BoardItemId) => () => void;
  copyWithNote: boolean;
  copyItemToClipboard: BoardCardProps['onCopyToClipboard'];
  /** Shows for a moment that something was copied. */
  showCopied: (copyKey: string) => void;
  playSound: PlaySound;
};

/** What the user can do with single cards and with the selected ones. */
export function useCardOperations({
  board,
  view,
  history,
  dialogs,
  selection,
  leaveCard,
  copyWithNote,
  copyItemToClipboard,
  showCopied,
  playSound,
}: CardOperationOptions) {
  const { t } = useTranslation();
  const { items, setItems, archivedTabs, activeTab, isArchiveView, archivedPartition } = board;
  const { sortedItems, searchQuery, filterMode } = view;
  const { modalState, openModal, closeModals } = dialogs;
  const { selectedItems } = selection;

  // `change` returns the same object to say that nothing changed, and then no history entry is
  // made. The result tells whether the cards could be stored.
  const changeCard = (id: BoardItemId, change: (item: BoardItem) => BoardItem) => {
    // The updater only notes what to record, so a refused write leaves nothing to undo. This
    // relies on `setItems` running the updater before it returns.
    let record = () => {};
    const isStored = setItems((cards) =>
      cards.map((item) => {
        if (!idEquals(item.id, id)) return item;
        const changed = change(item);
        if (changed !== item) record = () => history.recordEdit(item, changed, true);
        return changed;
      }),
    );
    if (isStored) record();
    return isStored;
  };

  // Null means the deletion failed, while an empty list means it succeeded but no card was
  // removed. Callers have to tell the two apart.
  const remove = (ids: readonly BoardItemId[], matches?: (item: BoardItem) => boolean) => {
    releaseCards(ids);
    const { ok, items: removed } = deleteCards({ ids, matches, setItems });
    if (!ok) return null;
    history.recordDeletion(removed);
    return removed;
  };

  const deleteCard = (id: BoardItemId) => {
    // Has to run before the removal, while the card still has its place among its neighbours. If
    // the deletion fails, `stay` takes this back.
    const stay = leaveCard(id);
    if (!remove([id])) {
      stay();
      return false;
    }
    selection.deselect(id);
    playSound('click');
    return true;
  };

  /**
   * Whether a card belongs to the shown tab or part of the archive. Search and filter don't count:
   * clearing deletes all cards that are there.
   */
  const isInView = (item: BoardItem) =>
    isArchiveView
      ? isItemInArchive(item, archivedTabs) && isItemInPartition(item, archivedPartition)
      : !isItemInArchive(item, archivedTabs) &&
        (activeTab === ALL_TAB_ID || getItemPartition(item) === activeTab);

  // The view is checked again here because a prepared card may have moved to another tab or into
  // the archive since its id was collected. Select mode ends even if no card was left to delete,
  // but the sound and `true` need at least one.
  const clear = (ids: readonly BoardItemId[]) => {
    const removed = remove(ids, isInView);
    if (!removed) return false;
    selection.onExitSelectMode();
    if (removed.length) playSound('delete');
    return removed.length > 0;
  };
  // A single string, so that views can be compared with `===`. JSON keeps a null partition (the
  // whole archive) distinct from an empty one (cards without a tab).
  const place = JSON.stringify([activeTab, archivedPartition, searchQuery, filterMode]);

  const actions = useStableFunctions({
    // Works as a toggle: with 5 cards shown, 3 selected become 5, and 5 selected become none.
    selectAll: () =>
      selection.select(
        selectedItems.size === sortedItems.length ? [] : sortedItems.map(({ id }) => id),
      ),

    copySelected() {
      // Filtering `items` puts the texts in the order of the board, not in the order of selection.
      const texts = items
        .filter(({ id }) => selectedItems.has(id))
        .map((item) => getBoardItemWords(item, copyWithNote));
      const text = texts.filter(Boolean).join('\n\n');
      if (text) void copyItemToClipboard(text, 'batch', 'text');
    },

    async onCopyPermalink(id: BoardItemId): Promise<boolean> {
      try {
        await copyText(buildBoardPermalink(id));
      } catch {
        dialogs.showToast(t('common.copyFailed'), 'error');
        return false;
      }
      showCopied(`link:${id}`);
      return true;
    },

    onDelete(id: BoardItemId) {
      const referenceCount = countBoardItemReferences([id]);
      // A card without references goes at once. Otherwise nothing is deleted until
      // `confirmDeleteItem` runs.
      if (!referenceCount) return deleteCard(id);
      openModal({ type: 'deleteReferencedItem', isOpen: true, data: { id, referenceCount } });
    },
    confirmDeleteItem() {
      // The dialog stays open if the deletion fails, so the user can try again.
      if (modalState.type === 'deleteReferencedItem' && deleteCard(modalState.data.id))
        closeModals();
    },

    deleteSelected: () =>
      openModal({ type: 'deleteSelected', isOpen: true, data: selectedItems.size }),
    confirmDeleteSelected() {
      if (!remove([...selectedItems])) return;
      selection.onExitSelectMode();
      closeModals();
      playSound('delete');
    },

    clearAll: ((mode) => {
      if (!sortedItems.length) return false;
      const ids = items.filter(isInView).map(({ id }) => id);
      if (mode === true) return clear(ids);
      // Ids and `place` are fixed now, but the call goes through `actions` to reach the function
      // of the latest render. That one compares the old `place` with the current one, so switching
      // tabs or changing the search in between cancels the clearing.
      return () => actions.clearPrepared(ids, place);
    }) as ClearAll,
    /**
     * Clears the view after its button was held down: only cards that were there when it was
     * pressed, and only if the same view is still shown.
     */
    clearPrepared: (ids: readonly BoardItemId[], pressedIn: string): boolean =>
      pressedIn === place && clear(ids),

    onTogglePin(id: BoardItemId) {
      const updatedAt = new Date().toISOString();
      if (changeCard(id, (item) => ({ ...item, pinned: !item.pinned, updatedAt }))) {
        playSound('click');
      }
    },

    onToggleTask(id: BoardItemId, text: string, checked: boolean, line?: number) {
      const now = new Date().toISOString();
      changeCard(id, (item) => toggleChecklistLine(item, text, checked, now, line));
    },
  });
  return actions;
}
