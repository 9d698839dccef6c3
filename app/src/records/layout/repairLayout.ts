import { isRecord } from '../../utils/isRecord';
import { aFlag, aNumber, aText, readFields } from '../read/readFields';
import { readList } from '../read/readList';
import { fitCardSize, LAYOUT_CONSTRAINTS } from './cardSizes';
import { DEFAULT_LAYOUT } from './defaultLayout';
import type { Layout, LayoutItem } from './layoutItems';

/** Reads a stored layout as a list. Its cards may still lack fields. */
export function readLayout(stored: unknown): Layout | undefined {
  if (Array.isArray(stored)) return readList(stored, readCard);
  return isRecord(stored) ? readList(Object.values(stored), readCard) : undefined;
}

const readCard = (stored: unknown) =>
  isRecord(stored) ? readFields<LayoutItem>(stored, FIELDS) : undefined;

const FIELDS = {
  id: aText,
  component: aText,
  colSpan: aNumber(),
  rowSpan: aNumber(),
  order: aNumber(),
  visible: Boolean,
  zenVisible: aFlag,
  updatedAt: aText,
};

/**
 * Removes unknown and doubled cards, and brings the sizes of the others within their limits. A valid
 * layout stays the same object. Hidden cards stand in a layout, too, so one without any card is damaged
 * and replaced by the default. A module that is newer than the layout is not added: the user gets it by
 * resetting the layout or loading a preset.
 */
export function repairLayout(layout: Layout): Layout {
  const ids = new Set<string>();
  const cards = layout
    .filter(({ id }) => {
      const isKnown = Object.hasOwn(LAYOUT_CONSTRAINTS, id ?? '') && !ids.has(id);
      if (isKnown) ids.add(id);
      return isKnown;
    })
    .map(repairCard);
  if (!cards.length) return DEFAULT_LAYOUT;
  const isSound = cards.length === layout.length && cards.every((card, at) => card === layout[at]);
  return isSound ? layout : cards;
}

function repairCard(card: LayoutItem): LayoutItem {
  const repaired = {
    ...fitCardSize(card.id, card),
    order: card.order ?? 0,
    zenVisible: card.zenVisible ?? ['timer', 'brainDump'].includes(card.id),
  };
  const names = Object.keys(repaired) as (keyof typeof repaired)[];
  return names.every((name) => card[name] === repaired[name]) ? card : { ...card, ...repaired };
}
