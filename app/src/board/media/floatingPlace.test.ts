/*
 * Checks the arithmetic that places and sizes floating videos, with plain numbers and no page.
 * Videos have the format 16:9, so each width also fixes a height, and most expected values follow
 * from that and the gap of 16 to the window's edges.
 */
import { expect, test } from 'vitest';
import {
  clampFloatingPosition,
  getDefaultFloatingPosition,
  getIslandPlace,
  getResizedWidth,
  type StoredPosition,
} from './floatingPlace';

const WINDOW = { width: 1280, height: 800 };

test('the first floating video opens in a corner without other controls', () => {
  // A width of 384 means a height of 216, so x is 1280 - 384 - 16 = 880 and y is 800 - 216 - 16 =
  // 568.
  expect(getDefaultFloatingPosition(384, WINDOW, true)).toEqual({ x: 880, y: 568 });
  expect(getDefaultFloatingPosition(384, WINDOW, false)).toEqual({ x: 16, y: 16 });
});

test.each<[string, StoredPosition, number, boolean, object]>([
  [
    'a video stops below the title bar of the desktop',
    { x: 50, y: -9 },
    384,
    true,
    { x: 50, y: 48 },
  ],
  ['elsewhere it stops at the edge', { x: -50, y: -9 }, 384, false, { x: 0, y: 0 }],
  [
    'a position without coordinates is the lower right corner',
    { y: Number.NaN },
    384,
    false,
    { x: 880, y: 568 },
  ],
  [
    'a video that is larger than the window shows its upper left part',
    { x: 5, y: 70 },
    2000,
    true,
    { x: 0, y: 48 },
  ],
])('%s', (_rule, position, width, hasTitleBar, expected) => {
  // In the last case no room is left, so the upper limits fall back to the lower ones, 0 and 48.
  expect(clampFloatingPosition(position, width, WINDOW, hasTitleBar)).toEqual(expected);
});

test.each([
  ['the width follows the direction in which the pointer moved less', { x: 740, y: 1000 }, 640],
  ['a video keeps the smallest width', { x: 0, y: 0 }, 256],
  ['a video keeps its gap to the lower edge', { x: 5000, y: 5000 }, 1024],
])('%s', (_rule, pointer, width) => {
  // From the corner at 100, 208 the first pointer reaches 640 across, and 792 * 16 / 9 = 1408 by
  // height, so 640 counts. The room below allows (800 - 208 - 16) * 16 / 9 = 1024, which limits
  // the last case.
  expect(getResizedWidth(pointer, { x: 100, y: 208 }, WINDOW)).toBe(width);
});

test.each<[string, object, object, object]>([
  [
    'a player lies centred below the island, and is no wider than an open island',
    { islandSurfaceHeight: 40 },
    { width: 1440, height: 900 },
    { style: { width: 456, left: 492, top: 52 }, maximumVideoWidth: 448 },
  ],
  [
    'the largest video leaves room for an open module',
    { islandSurfaceHeight: 598, islandViewportOffsetY: 25 },
    { width: 480, height: 766 },
    { style: { width: 456, left: 12, top: 635 }, maximumVideoWidth: 256 },
  ],
  [
    'before the island is drawn, its height follows from the notch',
    { islandInset: 38 },
    { width: 480, height: 900 },
    { style: { width: 456, left: 12, top: 54 }, maximumVideoWidth: 448 },
  ],
])('%s', (_rule, dock, window, expected) => {
  const atRest = { islandInset: 0, islandViewportOffsetY: 0, toolbarHeight: 68 };
  // `dock` comes last, so each case overrides only the values it names.
  const state = { ...atRest, railMode: 'collapsed' as const, ...dock };
  // The preferred 500 is cut to 480 - 24 = 456 in each case. In the second, 766 - 598 - 24 = 144
  // remains below the island, which allows a video 144 * 16 / 9 = 256 wide. In the third, the
  // height is 38 + 4 = 42, so the top is 42 + 12 = 54.
  expect(getIslandPlace(state, window as typeof WINDOW, 500)).toEqual(expected);
});
