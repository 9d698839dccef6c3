/*
 * Sorts the cards and moves them by exchanging their `order` values, without changing the given
 * layout. If nothing can move, `swapCards` and `moveCard` return the same array, by which
 * `editLayout` knows that no undo step is needed.
 */
import type { Layout, ModuleId } from '../../records/layout/layoutItems';

/** The cards in the order of the grid. Hidden ones, which are visible only while editing, come last. */
export function sortCards(layout: Layout): Layout {
  return layout.toSorted((a, b) => Number(!a.visible) - Number(!b.visible) || a.order - b.order);
}

export function swapCards(layout: Layout, left: ModuleId, right: ModuleId): Layout {
  const from = layout.find(({ id }) => id === left);
  const to = layout.find(({ id }) => id === right);
  if (!from || !to || from.order === to.order) return layout;
  return layout.map((item) => {
    if (item === from) return { ...item, order: to.order };
    return item === to ? { ...item, order: from.order } : item;
  });
}

export function moveCard(layout: Layout, id: ModuleId, direction: 'up' | 'down'): Layout {
  const cards = layout.toSorted((a, b) => a.order - b.order);
  const index = cards.findIndex((card) => card.id === id);
  // For the first card, "up" reads index -1, which is undefined, so the layout stays.
  const neighbour = cards[index + (direction === 'up' ? -1 : 1)];
  return neighbour ? swapCards(layout, id, neighbour.id) : layout;
}
