/*
 * Checks how cards of the default layout change size, by clicks that step through widths and by
 * resizing to given numbers. The functions return a layout instead of changing theirs, so the
 * default serves all tests.
 */
import { expect, test } from 'vitest';
import { resizeCard, takeNextWidth } from './cardSizes';
import { DEFAULT_LAYOUT } from './defaultLayout';
import type { Layout, ModuleId } from './layoutItems';

const sizeIn = (layout: Layout, id: ModuleId) => {
  const card = layout.find((item) => item.id === id);
  return [card?.colSpan, card?.rowSpan];
};
const withWidth = (id: ModuleId, colSpan: number) =>
  DEFAULT_LAYOUT.map((item) => (item.id === id ? { ...item, colSpan } : item));

// The first width is the start, and each other one follows a click. `breath` goes from 3 to 2, as
// 4 is over its limit, and doesn't return to 1.
test.each<[ModuleId, widths: number[], height: number]>([
  ['brainDump', [4, 6, 2, 3, 4], 9],
  ['pasteboard', [5, 2], 9],
  ['timer', [2, 3, 4, 2], 9],
  ['noise', [2, 3, 2], 3],
  ['breath', [1, 2, 3, 2], 3],
])(
  'clicks on the corner of %s go through its widths at its smallest height',
  (id, widths, height) => {
    let layout: Layout = withWidth(id, widths[0] ?? 0);
    for (const width of widths.slice(1)) {
      layout = takeNextWidth(layout, id);
      expect(sizeIn(layout, id)).toEqual([width, height]);
    }
  },
);

test('a card that no longer fits beside the one that grew moves to the end', () => {
  // 8 is one above the highest order. Only the order changes, not the place in the array.
  const orders = takeNextWidth(DEFAULT_LAYOUT, 'timer').map(({ id, order }) => [id, order]);
  expect(orders.slice(0, 3)).toEqual([
    ['timer', 0],
    ['brainDump', 8],
    ['cycle', 2],
  ]);
});

// A height of 30 is cut to 24, then to the timer's 12. The calendar allows 72, but resizing stops
// at 24.
test.each<[ModuleId, pulled: number[], kept: number[]]>([
  ['timer', [9, 1], [4, 9]],
  ['timer', [0, 30], [2, 12]],
  ['calendar', [7, 50], [6, 24]],
])('%s, resized to %j, stays within its limits', (id, [colSpan = 0, rowSpan = 0], kept) => {
  expect(sizeIn(resizeCard(DEFAULT_LAYOUT, id, { colSpan, rowSpan }), id)).toEqual(kept);
});
