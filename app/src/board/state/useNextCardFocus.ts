import { type RefObject, useEffect, useRef } from 'react';
import type { BoardItem, BoardItemId } from '../../records/card/boardItem';

/**
 * Moves the focus to a neighbouring card when a card leaves the view. The returned function has to
 * be called before that; it returns another one, which cancels the move if the card stays after
 * all.
 */
export function useNextCardFocus(
  surfaceRef: RefObject<HTMLElement | null>,
  shownItems: readonly BoardItem[],
  isArchiveView: boolean,
) {
  const next = useRef<readonly string[]>([]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the next card can be focused only once the view has changed.
  useEffect(() => {
    const places = next.current;
    next.current = [];
    for (const place of places) {
      const found = surfaceRef.current?.querySelector<HTMLElement>(place);
      if (found) return found.focus({ preventScroll: true });
    }
  }, [surfaceRef, shownItems]);

  return (id: BoardItemId): (() => void) => {
    // Outside the archive, the focus moves only for those who use the keyboard.
    const isFollowed = isArchiveView || document.activeElement?.matches(':focus-visible');
    next.current = isFollowed ? findNear(surfaceRef.current, id) : [];
    return () => {
      next.current = [];
    };
  };
}

function findNear(surface: HTMLElement | null, id: BoardItemId): string[] {
  const cards = surface?.querySelectorAll(`[id^="${CARD}"]`) ?? [];
  const ids = Array.from(cards, (card) => card.id);
  const place = ids.indexOf(CARD + id);
  const near = [...ids.slice(place + 1), ...ids.slice(0, Math.max(0, place)).reverse()];
  return [
    ...near.map((near) => `#${CSS.escape(near)} [data-board-item-menu]`),
    '[role=tab][aria-selected=true]',
    '[data-board-archive-entry]',
  ];
}

const CARD = 'board-item-';
