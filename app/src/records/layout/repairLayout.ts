import { fitCardSize, LAYOUT_CONSTRAINTS } from './cardSizes';
import { DEFAULT_LAYOUT } from './defaultLayout';
import type { Layout, LayoutItem } from './layoutItems';

/** What page storage holds, as a list; its cards may still be damaged. */
export function readLayout(stored: unknown): Layout {
  if (Array.isArray(stored)) return stored;
  return stored && typeof stored === 'object' ? Object.values(stored) : DEFAULT_LAYOUT;
}

/** Keeps the cards that the grid can show, each within its bounds. A sound layout stays the same object. */
export function repairLayout(layout: Layout): Layout {
  const ids = new Set<string>();
  const cards = layout
    .filter((card) => {
      const isKnown = Object.hasOwn(LAYOUT_CONSTRAINTS, card?.id ?? '') && !ids.has(card.id);
      if (isKnown) ids.add(card.id);
      return isKnown;
    })
    .map(repairCard);
  const isSound = cards.length === layout.length && cards.every((card, at) => card === layout[at]);
  return isSound ? layout : cards;
}

function repairCard(card: LayoutItem): LayoutItem {
  const repaired = {
    ...fitCardSize(card.id, card),
    order: Number(card.order) || 0,
    zenVisible: card.zenVisible ?? ['timer', 'brainDump'].includes(card.id),
  };
  const names = Object.keys(repaired) as (keyof typeof repaired)[];
  return names.every((name) => card[name] === repaired[name]) ? card : { ...card, ...repaired };
}
