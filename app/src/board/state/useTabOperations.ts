/*
 * Turns the user's actions on tabs into stored changes of the cards and the tab lists, and holds
 * the state of the tab menu, of the field for a new tab and of the choice in the delete dialog.
 * Dialogs work in two steps: one function opens the dialog, and its confirm function checks the
 * modal's type, reads its data and commits. Tab dialogs also remember the board from when they
 * were opened, so that the tab can be found again in the current one. Commits run through
 * `change`, which makes them undoable, except for archiving a single card, which records its own
 * history.
 */
import type { MouseEvent, SyntheticEvent } from 'react';
import { useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { useTranslation } from 'react-i18next';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import {
  archiveItemsInPartitions,
  isItemInArchive,
  toggleItemArchive,
  unarchiveItem,
} from '../../records/card/boardArchive';
import type { BoardItem, BoardItemId } from '../../records/card/boardItem';
import { ALL_TAB_ID } from '../../records/card/boardTabs';
import {
  getItemPartition,
  isItemInPartition,
  withItemPartition,
} from '../../records/card/itemPartition';
import { deleteCards } from '../../services/deleteCards';
import type { PlaySound } from '../../services/useSound';
import { type BoardChange, commitBoardChange } from '../../storage/board/commitBoardChange';
import { trashBoardItems } from '../../storage/board/trashBoardItems';
import { idEquals } from '../../utils/taskIdentity';
import { ARCHIVED_TABS_KEY, readBoardSnapshot, TABS_KEY } from './boardHistory';
import { releaseCards } from './heldCards';
import { forgetTabName, useTabNameDraft } from './tabNameDraft';
import { followTab, isAllTabName } from './tabRules';
import type { BoardDialogs } from './useBoardDialogs';
import type { BoardHistory } from './useBoardHistory';
import type { Selection } from './useSelection';
import type { StoredBoardState } from './useStoredBoard';

export type TabOperations = ReturnType<typeof useTabOperations>;

type TabMenu = {
  /**
   * Null while the menu is closed.
   */
  tab: string | null;
  /**
   * Measured from the viewport, like the pointer position and the element's box that it is set
   * from.
   */
  x: number;
  y: number;
  /** The element that opened the menu. The focus returns there. */
  trigger?: HTMLElement | null;
};

type TabOperationOptions = {
  board: StoredBoardState;
  history: BoardHistory;
  dialogs: BoardDialogs;
  selection: Selection;
  /** Called before a card leaves the view, to move the focus on. The returned function cancels that. */
  leaveCard: (id: BoardItemId) => () => void;
  playSound: PlaySound;
};

/** What the user can do with tabs, including moving cards between them and into the archive. */
export function useTabOperations({
  board,
  history,
  dialogs,
  selection,
  leaveCard,
  playSound,
}: TabOperationOptions) {
  const { t } = useTranslation();
  const { setItems, userTabs, archivedTabs, activeTab, archivedPartition } = board;
  const { modalState, openModal, closeModals } = dialogs;
  const [isCreatingTab, setIsCreatingTab] = useState(false);
  const [newTabName, setNewTabName] = useTabNameDraft();
  const newTabInputRef = useRef<HTMLInputElement>(null);
  /** The board when the last dialog about a tab was opened. */
  const [boardBefore, setBoardBefore] = useState(board);
  // Applies to one opening of the delete dialog, since `handleDeleteTab` resets it.
  const [deleteTabWithContent, setDeleteTabWithContent] = useState(false);
  const [tabContextMenu, setTabContextMenu] = useState<TabMenu>({ tab: null, x: 0, y: 0 });

  const closeTabContextMenu = () => setTabContextMenu({ tab: null, x: 0, y: 0 });
  const closeField = () => {
    setIsCreatingTab(false);
    setNewTabName('');
  };
  const warnOfTaken = () => dialogs.showToast(t('pasteBoard.tabs.tagAlreadyExists'), 'warning');
  // The translated label counts as well, because the strip lists the tab of all cards under that
  // label and not under its id.
  const isAll = (name: string) => isAllTabName(name) || name === t('pasteBoard.tabs.all');
  // The tab of all cards can't be renamed, archived or deleted, so a request for it ends here
  // without a dialog.
  const openFor = (type: 'renameTab' | 'archiveTab' | 'deleteTab', name: string) => {
    if (isAll(name)) return;
    closeTabContextMenu();
    setBoardBefore(board);
    openModal({ type, isOpen: true, data: name });
  };
  /** Finds the tab that the open dialog is about. Tells the user if it can't be found any more. */
  const findTab = (name: string) => {
    // The name belongs to `boardBefore`, the result to the current board. The confirm functions
    // therefore change the tab that is returned here, not the one named in the dialog.
    const tab = followTab(name, boardBefore, board);
    if (!tab) dialogs.showToast(t('pasteBoard.tabs.tagIsGone'), 'warning');
    return tab;
  };

  /**
   * Makes a change that can be undone. Returns false if it could not be stored; the user was told
   * so then.
   */
  const change = (
    commit: () => { ok: boolean },
    sound: 'success' | 'delete' | null = 'success',
  ) => {
    // Has to be read before the commit, as it is the state that undoing leads back to.
    const before = readBoardSnapshot();
    if (!commit().ok) return false;
    // Recorded only after the commit succeeded, so a failed one leaves no step to undo.
    // `activeTab` is still the tab from before, since callers switch it afterwards.
    history.recordTabChange(before, activeTab);
    if (sound) playSound(sound);
    return true;
  };
  // Inside this function, `change` is the data to commit and hides the function above.
  const commit = (change: Omit<BoardChange, 'setItems'>) =>
    commitBoardChange({ setItems, ...change });

  const actions = useStableFunctions({
    setActiveTab: (name: string) => board.setActiveTab(isAll(name) ? ALL_TAB_ID : name),

    /** Shows the next tab, or the one before, as if they stood in a circle. */
    stepTab(steps: 1 | -1) {
      const tabIds = [ALL_TAB_ID, ...board.visibleTabs];
      const place = tabIds.indexOf(activeTab);
      // The active tab may be missing from the visible ones. There is no neighbour to step to
      // then.
      if (place < 0) return;
      // With three ids, a step back from place 0 gives -1 % 3 = -1, and `at(-1)` is the last one.
      // A step forward from place 2 gives 3 % 3 = 0, the first one.
      board.setActiveTab(tabIds.at((place + steps) % tabIds.length) ?? ALL_TAB_ID);
      playSound('click');
    },

    handleAddTab() {
      // The field has to be there at once, so that the next key is typed into it.
      flushSync(() => setIsCreatingTab(true));
      newTabInputRef.current?.focus();
    },

    /**
     * Without `isShown`, the tab is only added, and the cards that are shown stay. An archived tab of this name is
     * brought back.
     */
    confirmAddTab(written: string, isShown = true) {
      const name = written.trim();
      // The warning doesn't end the function: a tab that exists is still shown below. An empty
      // name matches none of the branches and just closes the field.
      if (isAll(name) || board.visibleTabs.includes(name)) warnOfTaken();
      if (userTabs.includes(name)) {
        if (isShown) board.setActiveTab(name);
      } else if (name && !isAll(name)) {
        // Both ways go through `change`, so adding a tab and bringing one back are each a single
        // step to undo.
        const isAdded = archivedTabs.includes(name)
          ? restoreTab(name)
          : change(() =>
              commit({
                updateItems: (items) => [...items],
                // Called with the key of each list. A new tab goes to the front, so C added to A,
                // B gives C, A, B, while `carryOver` appends.
                updatePartitions: (key, names) => (key === TABS_KEY ? [name, ...names] : names),
              }),
            );
        // If nothing was stored, the field stays open and keeps the written name.
        if (!isAdded) return;
        if (isShown) board.setActiveTab(name);
      }
      closeField();
    },

    handleRenameTab: (name: string) => openFor('renameTab', name),
    confirmRenameTab(written: string) {
      if (modalState.type !== 'renameTab') return;
      const name = written.trim();
      // An empty or unchanged name does nothing, and the dialog stays open.
      if (!name || name === modalState.data) return;
      const old = findTab(modalState.data);
      if (!old) return;
      // Archived tabs count as well. Cards are matched to a tab by its name, so two tabs of one
      // name would share their cards.
      if (isAll(name) || userTabs.includes(name) || archivedTabs.includes(name))
        return warnOfTaken();
      // Cards and lists change in one commit. Otherwise the cards could be left with a name that
      // no tab has.
      const isRenamed = change(() =>
        commit({
          updateItems: moveCards((item) => isItemInPartition(item, old), name),
          // Runs on both lists, so it doesn't matter which one holds the tab, and the tab keeps
          // its place.
          updatePartitions: (_key, names) => names.map((tab) => (tab === old ? name : tab)),
        }),
      );
      if (!isRenamed) return;
      forgetTabName(modalState.data);
      // These two hold names as well and would otherwise still point to the old one.
      if (archivedPartition === old) board.setArchivedPartition(name);
      if (activeTab === old) board.setActiveTab(name);
      closeModals();
    },

    handleDeleteTab(event: MouseEvent, name: string) {
      event.preventDefault();
      // A choice made in an earlier dialog must not apply to this tab.
      setDeleteTabWithContent(false);
      openFor('deleteTab', name);
    },
    confirmDeleteTab() {
      if (modalState.type !== 'deleteTab') return;
      const [partition, deleteContents] = [findTab(modalState.data), deleteTabWithContent];
      // `findTab` has told the user by now, so the dialog just closes.
      if (!partition) return closeModals();
      if (deleteContents) releaseTab(partition);
      const remove = deleteContents ? deleteCards : trashBoardItems;
      // If this fails, the dialog stays open and the active tab stays as it is.
      if (change(() => remove({ partition, deleteContents, setItems }), 'delete')) {
        leaveTab(partition);
      }
    },

    handleArchiveTab(event: MouseEvent, name: string) {
      event.preventDefault();
      openFor('archiveTab', name);
    },
    confirmArchiveTab() {
      if (modalState.type !== 'archiveTab') return;
      const name = findTab(modalState.data);
      if (!name) return closeModals();
      releaseTab(name);
      // One time for the whole tab, so that its cards don't differ by milliseconds.
      const now = new Date().toISOString();
      const isArchived = change(() =>
        commit({
          updateItems: (items) => archiveItemsInPartitions(items, [name], now),
          updatePartitions: carryOver(name, ARCHIVED_TABS_KEY),
        }),
      );
      if (isArchived) leaveTab(name);
    },
    // Unlike `confirmAddTab`, this leaves the active tab as it is.
    handleRestoreTab(name: string) {
      releaseTab(name);
      restoreTab(name);
    },

    // The `itemId` marks a move of one card. Without it, `confirmMoveToTab` takes the selected
    // cards.
    onMoveToTab: (itemId: BoardItemId) =>
      openModal({ type: 'moveTab', isOpen: true, data: { count: 1, itemId } }),
    moveSelectedToTab: () =>
      openModal({ type: 'moveTab', isOpen: true, data: { count: selection.selectedItems.size } }),
    confirmMoveToTab(written: string) {
      if (modalState.type !== 'moveTab') return;
      const { itemId } = modalState.data;
      // The tab of all cards is no real target: choosing it gives an empty name, which takes the
      // cards out of their tab.
      const name = isAll(written) ? '' : written.trim();
      const ids = itemId === undefined ? selection.selectedItems : new Set([itemId]);
      const move = moveCards(({ id }) => ids.has(id), name);
      const isArchived = archivedTabs.includes(name);
      // An archived tab comes back for cards of the board, which would vanish without a word, but leaves its own ones
      // in the archive. Cards from the archive stay there, too.
      const comesBack = board.items.some(
        (item) => ids.has(item.id) && !isItemInArchive(item, archivedTabs),
      );
      // With A active, a move to B releases the cards, but a move to A doesn't, since they stay in
      // view.
      if (board.visibleTabs.includes(activeTab) && activeTab !== name) releaseCards([...ids]);
      const now = new Date().toISOString();
      // `carryOver` also creates a tab that is in neither list yet. With an empty name, or if only
      // archived cards go to an archived tab, the lists stay as they are.
      const isMoved = change(() =>
        commit({
          // The order matters: the cards that are already in the archived tab are archived one by
          // one first, and only then the chosen ones join them. The other way round, those would
          // be archived, too.
          updateItems: (items) =>
            move(isArchived ? archiveItemsInPartitions(items, [name], now) : items),
          updatePartitions:
            name && (comesBack || !isArchived) ? carryOver(name, TABS_KEY) : undefined,
        }),
      );
      if (!isMoved) return;
      forgetTabName();
      if (itemId === undefined) selection.onExitSelectMode();
      closeModals();
    },

    onToggleArchive(id: BoardItemId) {
      releaseCards([id]);
      const before = readBoardSnapshot();
      const card = before.items.find((item) => idEquals(item.id, id));
      if (!card) return;
      // Has to run before the commit, while the card is still in view. If storing fails, `stay`
      // takes it back.
      const stay = leaveCard(id);
      const now = new Date().toISOString();
      const tab = getItemPartition(card) ?? '';
      const isTabArchived = archivedTabs.includes(tab);
      // Worked out here for the history. The commit toggles the stored card again with the same
      // `now`, so both carry the same time.
      const toggled = toggleItemArchive(card, [...userTabs, ...archivedTabs], archivedTabs, now);
      const { ok } = commit({
        updateItems: (items) =>
          items.map((item) =>
            idEquals(item.id, id)
              ? toggleItemArchive(item, [...userTabs, ...archivedTabs], archivedTabs, now)
              : item,
          ),
        updatePartitions: isTabArchived ? carryOver(tab, TABS_KEY) : undefined,
      });
      if (!ok) return stay();
      // Bringing back an archived tab changes the tab lists as well, so the history needs the
      // whole board. Otherwise the one card before and after is enough.
      if (isTabArchived) history.recordTabChange(before, activeTab);
      else {
        const archiveAt = toggled.archivedAt ?? null;
        history.recordArchiving({ items: [card], afterItems: [toggled], archiveAt });
      }
      selection.deselect(id);
    },

    handleTabContextMenu(event: SyntheticEvent, name: string) {
      event.preventDefault();
      event.stopPropagation();
      if (isAll(name)) return;
      // The element that has the handler, even if the click hit something inside it.
      const trigger = event.currentTarget as HTMLElement;
      const { clientX, clientY } = event.nativeEvent as globalThis.MouseEvent;
      const { left, bottom } = trigger.getBoundingClientRect();
      // If the menu is opened with the keyboard, the event has no position, so it opens at the tab.
      setTabContextMenu(
        clientX || clientY
          ? { tab: name, x: clientX, y: clientY, trigger }
          : { tab: name, x: left, y: bottom, trigger },
      );
    },
    closeTabContextMenu,
  });

  // Uses the cards as they were rendered, so it has to run before a commit moves them out of the
  // tab.
  function releaseTab(name: string) {
    const cards = board.items.filter((item) => isItemInPartition(item, name));
    releaseCards(cards.map(({ id }) => id));
  }

  // Takes the tab's cards out of the archive and its name into the list of user tabs in one step.
  // Returns false if that could not be stored.
  function restoreTab(name: string) {
    const now = new Date().toISOString();
    return change(() =>
      commit({
        updateItems: (items) =>
          items.map((item) =>
            isItemInPartition(item, name) ? unarchiveItem(item, [name], now) : item,
          ),
        updatePartitions: carryOver(name, TABS_KEY),
      }),
    );
  }

  // The active tab must not name one that has just gone, so the view falls back to all cards.
  function leaveTab(name: string) {
    if (activeTab === name) board.setActiveTab(ALL_TAB_ID);
    closeModals();
  }

  return {
    ...actions,
    isCreatingTab,
    setIsCreatingTab,
    newTabName,
    setNewTabName,
    newTabInputRef,
    deleteTabWithContent,
    setDeleteTabWithContent,
    tabContextMenu,
  };
}

/** Moves the chosen cards to the tab with this name. An empty name takes them out of their tab. */
function moveCards(isChosen: (item: BoardItem) => boolean, name: string) {
  // Taken once, so all cards of a move get the same time.
  const updatedAt = new Date().toISOString();
  // A card without a tab counts as having an empty name. Cards that are already in the right place
  // are returned as they are and keep their time.
  return (items: readonly BoardItem[]) =>
    items.map((item) =>
      isChosen(item) && (getItemPartition(item) ?? '') !== name
        ? withItemPartition(item, name, { updatedAt })
        : item,
    );
}

/** Moves a tab's name from the other list to the end of the target list. */
function carryOver(name: string, target: string): BoardChange['updatePartitions'] {
  // Runs once for each list. If A goes to the user tabs, the archived A, B become B, and the user
  // tabs C become C, A. A name that the target already has keeps its place.
  return (key, names) => {
    if (key !== target) return names.filter((tab) => tab !== name);
    return names.includes(name) ? names : [...names, name];
  };
}
