import type { RefObject } from 'react';

/**
 * A scroll position, kept as the first visible card and its distance from the list's top. A number
 * of pixels would not lead back there, since most cards get their full height only after they were
 * drawn.
 */
export type ListPlace = { cardId: string; offset: number };

/** Null if the list is at its top, where there is nothing to restore. */
export function readPlace(list: HTMLElement | null): ListPlace | null {
  if (!list?.scrollTop) return null;
  const { top } = list.getBoundingClientRect();
  for (const card of list.querySelectorAll('article[id]')) {
    const box = card.getBoundingClientRect();
    if (box.bottom > top) return { cardId: card.id, offset: box.top - top };
  }
  return null;
}

/**
 * Scrolls back to a place. The cards are drawn frame by frame, so this waits until the card is
 * there, and then corrects the position for a few frames, while the cards above it reach their full
 * height.
 */
export function goToPlace(
  listRef: RefObject<HTMLElement | null>,
  place: ListPlace | null,
  frames = 200,
) {
  if (!place || frames <= 0) return;
  requestAnimationFrame(() => {
    const list = listRef.current;
    const card = list?.querySelector(`#${CSS.escape(place.cardId)}`);
    if (!list || !card) return goToPlace(listRef, place, frames - 1);
    const offset = card.getBoundingClientRect().top - list.getBoundingClientRect().top;
    list.scrollBy({ top: offset - place.offset, behavior: 'instant' });
    goToPlace(listRef, place, Math.min(frames - 1, 4));
  });
}
