import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import type { BoardItemId } from '../../records/card/boardItem';
import { prefersReducedEffects } from '../../ui/motion';
import { drawUpTo } from './drawUpTo';
import type { BoardViewState } from './useBoardView';

type ListScrollOptions = {
  listRef: RefObject<HTMLElement | null>;
  surfaceRef: RefObject<HTMLElement | null>;
  isSingleColumn: boolean;
  /** The card that came last, until the list has shown it. */
  lastAddedId: RefObject<BoardItemId | null>;
  itemCount: number;
  view: BoardViewState;
};

/** The new card is drawn by then, unless many stand before it. */
const DRAWN_MS = 100;
const MOST_TRIES = 30;

/** Each view begins at its top. In one column a change may happen out of sight: the list goes there. */
export function useListScroll({
  listRef,
  surfaceRef,
  isSingleColumn,
  lastAddedId,
  itemCount,
  view,
}: ListScrollOptions) {
  const { view: viewName } = view.shown;
  // A card that is in both views would keep its place, and the new one would begin in its middle.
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
    const behavior = prefersReducedEffects() ? 'instant' : 'smooth';
    card?.scrollIntoView({ block: 'nearest', inline: 'center', behavior });
    return Boolean(card);
  });
  const prepare = useEffectEvent((): boolean => {
    if (!isSingleColumn || lastAddedId.current === null) return false;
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
