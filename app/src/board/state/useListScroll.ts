import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import type { BoardItemId } from '../../records/card/boardItem';
import { drawUpTo } from './drawUpTo';
import { scrollToCard } from './scrollToCard';
import type { BoardViewState } from './useBoardView';

type ListScrollOptions = {
  listRef: RefObject<HTMLElement | null>;
  surfaceRef: RefObject<HTMLElement | null>;
  isSingleColumn: boolean;
  /** The card that was added last, until the list has scrolled to it. */
  lastAddedId: RefObject<BoardItemId | null>;
  itemCount: number;
  view: BoardViewState;
};

/**
 * How long to wait before each attempt to scroll to the new card. It is usually drawn by the first
 * one, unless many cards stand before it.
 */
const DRAWN_MS = 100;
const MOST_TRIES = 30;

/**
 * Scrolls to each new card, and to the top when another view is shown or, if there is only one
 * column, after a shuffle.
 */
export function useListScroll({
  listRef,
  surfaceRef,
  isSingleColumn,
  lastAddedId,
  itemCount,
  view,
}: ListScrollOptions) {
  const { view: viewName } = view.shown;
  // The browser keeps a card that is in both views in its place, so the new view would begin in its
  // middle.
  const knownView = useRef(viewName);
  useLayoutEffect(() => {
    if (viewName === knownView.current) return;
    knownView.current = viewName;
    const frame = requestAnimationFrame(() =>
      listRef.current?.scrollTo({ top: 0, behavior: 'instant' }),
    );
    return () => cancelAnimationFrame(frame);
  }, [listRef, viewName]);

  const knownCount = useRef(itemCount);
  const reveal = useEffectEvent((): boolean => {
    const id = CSS.escape(`board-item-${lastAddedId.current}`);
    const card = surfaceRef.current?.querySelector(`#${id}`);
    if (card) scrollToCard(card, { block: 'nearest', inline: 'center' });
    return Boolean(card);
  });
  const prepare = useEffectEvent((): boolean => {
    if (lastAddedId.current === null) return false;
    drawUpTo(lastAddedId.current, view);
    return true;
  });
  useEffect(() => {
    const hasGrown = itemCount > knownCount.current;
    knownCount.current = itemCount;
    if (!hasGrown || !prepare()) return;
    let tries = 0;
    const timer = setInterval(() => {
      tries += 1;
      if (!reveal() && tries < MOST_TRIES) return;
      clearInterval(timer);
      lastAddedId.current = null;
    }, DRAWN_MS);
    return () => clearInterval(timer);
  }, [itemCount, lastAddedId]);

  const shuffle = view.isRandomSort ? view.randomSeed : null;
  const knownShuffle = useRef(shuffle);
  const goToTop = useEffectEvent(() => {
    if (isSingleColumn) listRef.current?.scrollTo({ top: 0, behavior: 'instant' });
  });
  useEffect(() => {
    if (shuffle !== null && shuffle !== knownShuffle.current) goToTop();
    knownShuffle.current = shuffle;
  }, [shuffle]);
}
