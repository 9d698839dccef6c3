import { type RefObject, useEffect, useEffectEvent, useRef } from 'react';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import { ALL_TAB_ID } from '../boardProps';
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
  scrollTop: number;
};

/** Leads into the archive, and back to where the user was before. */
export function useArchiveView({
  board,
  view,
  selection,
  listRef,
  surfaceRef,
}: ArchiveViewOptions) {
  const { isArchiveView, activeTab, visibleTabs } = board;
  const former = useRef<FormerView>(null);
  const returnsTo = useRef<number>(null);

  const arrive = useEffectEvent(() => {
    const top = returnsTo.current;
    returnsTo.current = null;
    if (top === null) return;
    // The cards are drawn once their places are there.
    requestAnimationFrame(() => {
      listRef.current?.scrollTo({ top, behavior: 'instant' });
      surfaceRef.current
        ?.querySelector<HTMLElement>('[data-board-archive-entry]')
        ?.focus({ preventScroll: true });
    });
  });
  useEffect(() => {
    if (!isArchiveView) arrive();
  }, [isArchiveView]);

  return useStableFunctions({
    openArchive() {
      const { searchQuery, filterMode, shown } = view;
      const scrollTop = listRef.current?.scrollTop ?? 0;
      former.current = { activeTab, searchQuery, filterMode, shown, scrollTop };
      board.showArchive(null);
      view.showAll();
      selection.onExitSelectMode();
    },
    closeArchive() {
      const before = former.current;
      former.current = null;
      returnsTo.current = before?.scrollTop ?? 0;
      const tab = before?.activeTab ?? ALL_TAB_ID;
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
