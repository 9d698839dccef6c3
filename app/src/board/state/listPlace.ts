import type { RefObject } from 'react';

/** The first card in sight leads back better than pixels do: most cards show their height late. */
export type ListPlace = { cardId: string; offset: number };

/** Null at the top, where a list begins anyway. */
export function readPlace(list: HTMLElement | null): ListPlace | null {
  if (!list?.scrollTop) return null;
  const { top } = list.getBoundingClientRect();
  for (const card of list.querySelectorAll('article[id]')) {
    const box = card.getBoundingClientRect();
    if (box.bottom > top) return { cardId: card.id, offset: box.top - top };
  }
  return null;
}

/** The cards come frame by frame, and those above this one take their room a little later. */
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
