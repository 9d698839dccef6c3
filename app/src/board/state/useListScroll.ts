import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import type { BoardItemId } from '../../records/card/boardItem';
import { prefersReducedEffects } from '../../ui/motion';

type ListScrollOptions = {
  listRef: RefObject<HTMLElement | null>;
  surfaceRef: RefObject<HTMLElement | null>;
  isSingleColumn: boolean;
  /** The card that came last, until the list has shown it. */
  lastAddedId: RefObject<BoardItemId | null>;
  itemCount: number;
  /** Differs from tab to tab, and with what is searched for or filtered. */
  view: string;
  /** Another one shuffles the cards; null while they are in order. */
  shuffle: number | null;
};

/** The new card is drawn by then. */
const DRAWN_MS = 100;

/** Each view begins at its top. In one column a change may happen out of sight: the list goes there. */
export function useListScroll({
  listRef,
  surfaceRef,
  isSingleColumn,
  lastAddedId,
  itemCount,
  view,
  shuffle,
}: ListScrollOptions) {
  // A card that is in both views would keep its place, and the new one would begin in its middle.
  const knownView = useRef(view);
  useLayoutEffect(() => {
    if (view === knownView.current) return;
    knownView.current = view;
    const frame = requestAnimationFrame(() =>
      listRef.current?.scrollTo({ top: 0, behavior: 'instant' }),
    );
    return () => cancelAnimationFrame(frame);
  }, [listRef, view]);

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
