/*
 * Switches the board to the archive and back. Opening saves the present view in `former`, and
 * closing hands its scroll position over to `returnsTo`, where it waits until the board has drawn
 * the former view again. Two effects then finish the return: one moves the focus, the other
 * scrolls. Both refs are read only in handlers and effects, so changing them needs no new render.
 */
import { type RefObject, useEffect, useEffectEvent, useRef } from 'react';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import { ALL_TAB_ID } from '../../records/card/boardTabs';
import { goToPlace, type ListPlace, readPlace } from './listPlace';
import type { BoardViewState } from './useBoardView';
import type { Selection } from './useSelection';
import type { StoredBoardState } from './useStoredBoard';

type ArchiveViewOptions = {
  board: StoredBoardState;
  view: BoardViewState;
  selection: Selection;
  listRef: RefObject<HTMLElement | null>;
  surfaceRef: RefObject<HTMLElement | null>;
};

type FormerView = Pick<BoardViewState, 'searchQuery' | 'filterMode' | 'shown'> & {
  activeTab: string;
  place: ListPlace | null;
};

/** Opens the archive. Closing it restores the tab, search, filter and scroll position from before. */
export function useArchiveView({
  board,
  view,
  selection,
  listRef,
  surfaceRef,
}: ArchiveViewOptions) {
  const { isArchiveView, activeTab, visibleTabs } = board;
  const former = useRef<FormerView>(null);
  // Null until the archive is closed for the first time, and again once the scroll position has
  // been handed on.
  const returnsTo = useRef<{ view?: string; place: ListPlace | null }>(null);

  const focusEntry = useEffectEvent(() => {
    // Keeps the board from taking the focus when it first appears outside the archive.
    if (returnsTo.current === null) return;
    surfaceRef.current
      ?.querySelector<HTMLElement>('[data-board-archive-entry]')
      ?.focus({ preventScroll: true });
  });
  // Has to stand before the effect that scrolls: effects run in their order, and `scrollBack` may
  // clear `returnsTo`, after which `focusEntry` would do nothing.
  useEffect(() => {
    if (!isArchiveView) focusEntry();
  }, [isArchiveView]);

  /**
   * Restores the scroll position once the former view is shown, which is a moment after the tab has
   * changed, since the search is applied with a delay.
   */
  const scrollBack = useEffectEvent(() => {
    if (!returnsTo.current || isArchiveView) return;
    // If the archive is closed without a saved view, the view on screen counts as the former one,
    // so the waiting ends at once.
    const { view: viewBefore = view.shown.view, place } = returnsTo.current;
    if (viewBefore !== view.shown.view) return;
    // Cleared before scrolling, so that a later change of the view does not pull the list back
    // again.
    returnsTo.current = null;
    goToPlace(listRef, place);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: has to be called whenever another view is shown.
  useEffect(() => scrollBack(), [isArchiveView, view.shown.view]);

  return useStableFunctions({
    openArchive() {
      const { searchQuery, filterMode, shown } = view;
      // Read before the archive is shown, while the list still holds the cards of the former view.
      const place = readPlace(listRef.current);
      former.current = { activeTab, searchQuery, filterMode, shown, place };
      board.showArchive(null);
      view.showAll();
      selection.onExitSelectMode();
    },
    closeArchive() {
      const before = former.current;
      former.current = null;
      returnsTo.current = { view: before?.shown.view, place: before?.place ?? null };
      const tab = before?.activeTab ?? ALL_TAB_ID;
      // The former tab may have gone while the archive was open, and then the tab with all cards
      // takes its place.
      board.setActiveTab(visibleTabs.includes(tab) ? tab : ALL_TAB_ID);
      view.showAll();
      if (before) {
        view.setSearchQuery(before.searchQuery);
        view.setFilterMode(before.filterMode);
        view.setShown(before.shown);
      }
      selection.onExitSelectMode();
    },
  });
}
