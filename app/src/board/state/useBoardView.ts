import {
  type RefObject,
  startTransition,
  useEffect,
  useEffectEvent,
  useInsertionEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { afterPaint } from '../../hooks/afterPaint';
import type { BoardItem, BoardItemId } from '../../records/card/boardItem';
import { ALL_TAB_ID } from '../../records/card/boardTabs';
import { prefersReducedEffects } from '../../ui/motion';
import { countFirstRows } from '../../writing/returnToField';
import type { BoardFilterMode } from '../view/selectBoardItems';
import { useBoardItems } from '../view/useBoardItems';
import { useDebouncedValue } from '../view/useDebouncedValue';
import type { useCardEditing } from './useCardEditing';
import type { StoredBoardState } from './useStoredBoard';

type BoardViewOptions = {
  board: Pick<StoredBoardState, 'items' | 'archivedTabs' | 'activeTab' | 'archivedPartition'> &
    Pick<ReturnType<typeof useCardEditing>, 'writtenIds'>;
  isFullscreen: boolean;
  isTouchDevice: boolean;
  /** The list that is shown, docked or large. */
  listRef: RefObject<HTMLElement | null>;
};

export type BoardViewState = ReturnType<typeof useBoardView>;

/** How many cards of a view are drawn, and whether the user has scrolled to the last ones. */
type ShownCards = { view: string; count: number; isScrolled?: boolean };

const NO_FILTER = { mode: 'all', since: 0 } as const;
const createOrder = () => ({ isRandomSort: false, randomSeed: Math.random(), shuffledAt: 0 });
type Order = ReturnType<typeof createOrder>;
const FIRST_CARDS = 20;
/** The next cards are drawn when the end of the list is this near. */
const AHEAD_PX = 300;

/** Decides which cards are shown, in which order, and how many of them are drawn so far. */
export function useBoardView({ board, isFullscreen, isTouchDevice, listRef }: BoardViewOptions) {
  const { activeTab, archivedPartition } = board;
  const [search, setSearch] = useState({ query: '', since: 0 });
  const [isSearchFocused, setIsSearchFocused] = useState(false);
  const [filter, setFilter] = useState<{ mode: BoardFilterMode; since: number }>(NO_FILTER);
  const [order, setOrder] = useState(createOrder);
  const arrange = (change: Partial<Order>) =>
    setOrder({ ...order, ...change, shuffledAt: Date.now() });
  const searched = useDebouncedValue(search);
  const setSearchQuery = (query: string) =>
    setSearch((before) => (before.query === query ? before : { query, since: Date.now() }));
  const setFilterMode = (mode: BoardFilterMode) => setFilter({ mode, since: Date.now() });

  // Another tab, search or filter begins with its first cards. Only closing the archive restores
  // how many were drawn before.
  const { query, since } = searched;
  const { mode: filterMode } = filter;
  const { isRandomSort } = order;
  const view = JSON.stringify([activeTab, archivedPartition, query, filterMode, isRandomSort]);
  const [shown, setShown] = useState<ShownCards>({ view, count: FIRST_CARDS });
  useEffect(
    () => () => setShown((shown) => (shown.view === view ? { ...shown, view: '' } : shown)),
    [view],
  );
  const displayLimit = shown.view === view ? shown.count : FIRST_CARDS;
  const isScrolled = shown.view === view && Boolean(shown.isScrolled);
  const drawn = useGradualCount(view, isFullscreen, displayLimit, isScrolled);

  const chosenSince = Math.max(since, filter.since);
  const found = useBoardItems({
    ...board,
    allTabId: ALL_TAB_ID,
    filterMode,
    ...order,
    displayLimit: drawn.count,
    searchQuery: query,
    chosenSince,
    touchedIds: useTouchedIds(board.writtenIds, chosenSince),
  });
  const { sortedItems } = found;
  const visibleItems = useLateEnd(found.visibleItems);

  const drawWrittenCard = useEffectEvent(() => {
    const count = countFirstRows(sortedItems, FIRST_CARDS);
    if (count > FIRST_CARDS) setShown({ view, count });
  });
  useEffect(() => drawWrittenCard(), []);

  const showMore = () => {
    // Called at each scroll event, so the list is measured only if there are more cards to show.
    if (drawn.count < displayLimit || displayLimit >= sortedItems.length) return;
    if (!listRef.current || getRest(listRef.current) >= AHEAD_PX) return;
    setShown({ view, count: displayLimit + (isTouchDevice ? 12 : 20), isScrolled: true });
  };

  // If the cards do not fill the list, it can't be scrolled, and the user could never reach the
  // rest.
  const fill = useEffectEvent(() => {
    const list = listRef.current;
    if (list && list.scrollHeight <= list.clientHeight) showMore();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: the observer has to watch the cards that are shown now.
  useEffect(() => {
    const list = listRef.current;
    if (!list) return;
    const sizes = new ResizeObserver(() => fill());
    for (const element of [list, ...list.children]) sizes.observe(element);
    return () => sizes.disconnect();
  }, [listRef, visibleItems]);

  return {
    ...found,
    visibleItems,
    searchQuery: search.query,
    setSearchQuery,
    isSearchFocused,
    setIsSearchFocused,
    filterMode,
    setFilterMode,
    ...order,
    setIsRandomSort: (isRandomSort: boolean) => arrange({ isRandomSort }),
    setRandomSeed: (randomSeed: number) => arrange({ randomSeed }),
    shown: { view, count: displayLimit },
    setShown,
    isGrowing: drawn.isGrowing,
    showMore,
    /** Ends the search and the filter. */
    showAll() {
      setSearchQuery('');
      setFilterMode('all');
    },
  };
}

/** All cards that were written in since the given time. */
function useTouchedIds(writtenIds: ReadonlySet<BoardItemId | undefined>, since: number) {
  const [touched, touch] = useState({ ids: writtenIds, since });
  const isSame = touched.since === since;
  const ids = isSame ? new Set([...touched.ids, ...writtenIds]) : writtenIds;
  if (isSame && ids.size === touched.ids.size) return touched.ids;
  touch({ ids, since });
  return ids;
}

/** How far the list can be scrolled until one of its columns ends. */
function getRest(list: HTMLElement): number {
  if (list.clientHeight === 0) return Number.POSITIVE_INFINITY;
  const { bottom } = list.getBoundingClientRect();
  // All columns are siblings of the first one. Searching for each of them would go through every
  // card.
  const columns = list.querySelector('[data-board-column]')?.parentElement?.children ?? [];
  const rests = Array.from(columns, (column) => column.getBoundingClientRect().bottom - bottom);
  return Math.min(list.scrollHeight - list.scrollTop - list.clientHeight, ...rests);
}

/**
 * The number of cards to draw, which grows to `target` over several frames, so that no frame has to
 * draw many. The first frame already fills the visible part of the list, or the upper row of the large
 * view, whose second frame fills the rest.
 */
function useGradualCount(view: string, isFullscreen: boolean, target: number, isScrolled: boolean) {
  const first = isFullscreen ? CARDS_IN_ROW : CARDS_IN_MODULE;
  const seen = isFullscreen ? CARDS_IN_WINDOW : CARDS_IN_MODULE;
  const [drawn, setDrawn] = useState({ view, isFullscreen, count: first });
  const isSame = drawn.view === view && drawn.isFullscreen === isFullscreen;
  // When the large view closes, its copy still covers the card in the first frame.
  const isCovered = drawn.isFullscreen && !isFullscreen && !prefersReducedEffects();
  const count = Math.min(target, isSame ? drawn.count : isCovered ? 0 : first);
  useEffect(() => {
    if (count >= target) return;
    const step = Math.max(1, seen - count, Math.floor((target - count) / 12));
    const grow = () => setDrawn({ view, isFullscreen, count: count + step });
    // While the user scrolls, React draws a card in small steps, between which the browser paints.
    return afterPaint(isScrolled && step === 1 ? () => startTransition(grow) : grow);
  }, [view, isFullscreen, count, seen, target, isScrolled]);

  // True only while React attaches such a card, which happens between these two effects.
  const isGrowing = useRef(false);
  const before = useRef(count);
  useInsertionEffect(() => {
    isGrowing.current = isScrolled && count === before.current + 1;
    before.current = count;
  }, [count, isScrolled]);
  useLayoutEffect(() => {
    isGrowing.current = false;
  });
  return { count, isGrowing };
}

/** How many cards fit into the large view of a usual window, and into the board on the dashboard. */
const CARDS_IN_WINDOW = 6;
const CARDS_IN_ROW = 3;
const CARDS_IN_MODULE = 4;

/**
 * When a card is deleted, the next one moves up to the end of the list, mostly out of sight. It is drawn
 * only after the browser has painted the deletion.
 */
function useLateEnd(cards: readonly BoardItem[]): readonly BoardItem[] {
  const before = useRef(cards);
  const [complete, setComplete] = useState(cards);
  const isLate = cards !== complete && hasMovedUp(before.current, cards);
  useEffect(() => {
    if (isLate) return afterPaint(() => setComplete(cards));
    before.current = cards;
  }, [cards, isLate]);
  return useMemo(() => (isLate ? cards.slice(0, -1) : cards), [cards, isLate]);
}

/** Whether the last card is new in the list, and follows the one that was the last before. */
function hasMovedUp(before: readonly BoardItem[], cards: readonly BoardItem[]): boolean {
  const last = cards.at(-1);
  return (
    cards.length > 1 &&
    cards.length === before.length &&
    cards.at(-2) === before.at(-1) &&
    !before.some(({ id }) => id === last?.id)
  );
}
