import { type RefObject, useEffect, useEffectEvent, useRef } from 'react';
import type { BoardItemId } from '../../records/card/boardItem';
import { prefersReducedEffects } from '../../ui/motion';

type ListScrollOptions = {
  listRef: RefObject<HTMLElement | null>;
  surfaceRef: RefObject<HTMLElement | null>;
  isSingleColumn: boolean;
  /** The card that came last, until the list has shown it. */
  lastAddedId: RefObject<BoardItemId | null>;
  itemCount: number;
  /** Another one shuffles the cards; null while they are in order. */
  shuffle: number | null;
};

/** The new card is drawn by then. */
const DRAWN_MS = 100;

/** In one column a change may happen out of sight: the list goes there. */
export function useListScroll({
  listRef,
  surfaceRef,
  isSingleColumn,
  lastAddedId,
  itemCount,
  shuffle,
}: ListScrollOptions) {
  const knownCount = useRef(itemCount);
  const reveal = useEffectEvent(() => {
    const id = CSS.escape(`board-item-${lastAddedId.current}`);
    lastAddedId.current = null;
    surfaceRef.current?.querySelector(`#${id}`)?.scrollIntoView({
      block: 'nearest',
      inline: 'center',
      behavior: prefersReducedEffects() ? 'instant' : 'smooth',
    });
  });
  const isWanted = useEffectEvent(() => isSingleColumn && lastAddedId.current !== null);
  useEffect(() => {
    const hasGrown = itemCount > knownCount.current;
    knownCount.current = itemCount;
    if (!hasGrown || !isWanted()) return;
    const timer = setTimeout(() => reveal(), DRAWN_MS);
    return () => clearTimeout(timer);
  }, [itemCount]);

  const knownShuffle = useRef(shuffle);
  const goToTop = useEffectEvent(() => {
    if (isSingleColumn) listRef.current?.scrollTo({ top: 0, behavior: 'instant' });
  });
  useEffect(() => {
    if (shuffle !== null && shuffle !== knownShuffle.current) goToTop();
    knownShuffle.current = shuffle;
  }, [shuffle]);
}
