/*
 * Runs both comparisons on the same pairs of layouts. Each row changes `LAYOUT` in one respect and
 * gives the expected result of `isSameLayout`, then that of `isEqualLayout`; rows with `true,
 * false` mark where the two part.
 */
import { expect, test } from 'vitest';
import { DEFAULT_LAYOUT } from '../../records/layout/defaultLayout';
import type { Layout, LayoutItem } from '../../records/layout/layoutItems';
import { isEqualLayout, isSameLayout } from './compareLayouts';

/**
 * One card is hidden, so that a row can change the order of a card that nobody sees.
 */
const LAYOUT = change('noise', { visible: false });

/**
 * Returns a new layout and leaves the given one untouched. An unknown id changes nothing, which
 * would make a row compare equal layouts.
 */
function change(id: string, changes: Partial<LayoutItem>, layout: Layout = DEFAULT_LAYOUT) {
  return layout.map((card) => (card.id === id ? { ...card, ...changes } : card));
}

test.each<[string, Layout, same: boolean, equal: boolean]>([
  ['the stored sequence', LAYOUT.toReversed(), true, true],
  ['a field that nothing reads', change('timer', { component: undefined }, LAYOUT), true, true],
  ['the order of a hidden card', change('noise', { order: -1 }, LAYOUT), true, false],
  ['a gap in the order', change('pasteboard', { order: 70 }, LAYOUT), true, false],
  ['the order of visible cards', change('timer', { order: 70 }, LAYOUT), false, false],
  ['a size', change('cycle', { rowSpan: 12 }, LAYOUT), false, false],
  ['the visible cards', DEFAULT_LAYOUT, false, false],
  ['the cards of zen mode', change('cycle', { zenVisible: true }, LAYOUT), false, false],
])('two layouts that differ in %s', (_difference, other, same, equal) => {
  expect([isSameLayout(LAYOUT, other), isEqualLayout(LAYOUT, other)]).toEqual([same, equal]);
});
