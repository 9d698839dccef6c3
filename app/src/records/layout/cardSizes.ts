import { clamp } from '../../utils/clamp';
import type { Layout, LayoutItem, ModuleId } from './layoutItems';

type Bounds = { minCol: number; maxCol: number; minRow: number; maxRow: number };
export type CardSize = Pick<LayoutItem, 'colSpan' | 'rowSpan'>;

export const LAYOUT_CONSTRAINTS: Record<ModuleId, Bounds> = {
  timer: { minCol: 2, maxCol: 4, minRow: 9, maxRow: 12 },
  brainDump: { minCol: 2, maxCol: 6, minRow: 9, maxRow: 72 },
  calendar: { minCol: 2, maxCol: 6, minRow: 6, maxRow: 72 },
  pasteboard: { minCol: 2, maxCol: 6, minRow: 9, maxRow: 72 },
  noise: { minCol: 2, maxCol: 3, minRow: 3, maxRow: 3 },
  cycle: { minCol: 2, maxCol: 4, minRow: 12, maxRow: 18 },
  neuroMenu: { minCol: 2, maxCol: 6, minRow: 3, maxRow: 54 },
  breath: { minCol: 1, maxCol: 3, minRow: 3, maxRow: 6 },
};

const COLUMNS = 6;
const HIGHEST_BY_HAND = 24;
const WIDER: Record<number, number> = { 1: 2, 2: 3, 3: 4, 4: 6 };
const NARROW = 2;

/** Returns the nearest size that the module allows. A missing number counts as 1. */
export function fitCardSize(id: ModuleId, { colSpan, rowSpan }: CardSize): CardSize {
  const { minCol, maxCol, minRow, maxRow } = LAYOUT_CONSTRAINTS[id];
  return {
    colSpan: clamp(Math.round(colSpan) || 1, minCol, maxCol),
    rowSpan: clamp(Math.round(rowSpan) || 1, minRow, maxRow),
  };
}

/** Resizes a card. Returns the same layout if the size doesn't change. */
export function resizeCard(layout: Layout, id: ModuleId, size: CardSize): Layout {
  const { colSpan, rowSpan } = fitCardSize(id, {
    colSpan: clamp(size.colSpan, 1, COLUMNS),
    rowSpan: clamp(size.rowSpan, 1, HIGHEST_BY_HAND),
  });
  const card = layout.find((item) => item.id === id);
  if (!card || (card.colSpan === colSpan && card.rowSpan === rowSpan)) return layout;
  return layout.map((item) => (item === card ? { ...item, colSpan, rowSpan } : item));
}

/**
 * Gives the card its next width and its smallest height. If the next visible card no longer fits beside
 * it, that card moves to the end.
 */
export function takeNextWidth(layout: Layout, id: ModuleId): Layout {
  const card = layout.find((item) => item.id === id);
  if (!card) return layout;
  const { maxCol, minRow } = LAYOUT_CONSTRAINTS[id];
  const wider = WIDER[card.colSpan] ?? NARROW;
  const colSpan = wider <= maxCol ? wider : NARROW;

  const [next] = layout
    .filter(({ visible, order }) => visible && order > card.order)
    .sort((a, b) => a.order - b.order);
  const isPushed = next && colSpan > card.colSpan && colSpan + next.colSpan > COLUMNS;
  const end = Math.max(...layout.map(({ order }) => order)) + 1;

  return layout.map((item) => {
    if (item === card) return { ...item, colSpan, rowSpan: minRow };
    return isPushed && item === next ? { ...item, order: end } : item;
  });
}
