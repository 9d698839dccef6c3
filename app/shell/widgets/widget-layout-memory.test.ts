/*
 * Checks which window places are remembered, which of them a new widget gets, and how stored
 * memory is read back.
 */
import { expect, test } from 'vitest';
import type { WidgetType } from '../../src/bridge/widgets';
import { createWidgetDescriptor } from './widget-config';
import {
  buildInitialBounds,
  getRememberedStateForType,
  pinRememberedLayouts,
  readLayoutMemory,
  rememberWidgetState,
} from './widget-layout-memory';

/**
 * ISO times in UTC, whose order as text is their order in time.
 */
const at = (minute: number) => new Date(Date.UTC(2026, 2, 28, 0, minute)).toISOString();
const bounds = { x: 9, y: 9, width: 300, height: 400 };
const fallback = { bounds, pinned: false };
/**
 * By default, x equals the number of the widget, so a place shows whose it is. A higher number
 * also means later activity.
 */
const widget = (id: number, x = id) =>
  createWidgetDescriptor({ id: `w${id}`, type: 'focus', bounds: { ...bounds, x } }, at(id));

const getPlaces = (memory: ReturnType<typeof readLayoutMemory>) =>
  memory.focus?.layouts.map(({ bounds }) => bounds.x);

test('the last eight places of a kind are remembered, one for each widget', () => {
  let memory = readLayoutMemory([], at(0));
  // The ninth widget finds the list full and replaces w1, the entry with the oldest update.
  for (let id = 1; id <= 9; id++) memory = rememberWidgetState(memory, widget(id), at(id));
  expect(getPlaces(memory)).toEqual([9, 8, 7, 6, 5, 4, 3, 2]);

  // Widget 4 moves but keeps its rank, since the list is sorted by lastActiveAt, which is still
  // at(4).
  memory = rememberWidgetState(memory, widget(4, 44), at(10));
  expect(getPlaces(memory)).toEqual([9, 8, 7, 6, 5, 44, 3, 2]);
  expect(readLayoutMemory(JSON.parse(JSON.stringify(memory)), at(11))).toEqual(memory);
});

test('a new widget takes the newest place that is free', () => {
  let memory = readLayoutMemory(null, at(0));
  const recall = (...open: number[]) =>
    getRememberedStateForType(
      memory,
      'focus',
      fallback,
      open.map((id) => widget(id)),
    );
  expect(recall()).toEqual({ ...fallback, visible: true, fullScreen: false });

  for (const id of [1, 2]) memory = rememberWidgetState(memory, widget(id), at(id));
  expect(recall().bounds.x).toBe(2);
  expect(recall(2).bounds.x).toBe(1);
  // With no place free, the newest one is used again.
  expect(recall(1, 2).bounds.x).toBe(2);
  // The remembered state wins over the fallback, which is not pinned.
  expect(recall().pinned).toBe(true);
  memory = pinRememberedLayouts(memory, false, at(3));
  expect(recall().pinned).toBe(false);
});

test('a file of an older version is read, and of a damaged one whatever is valid', () => {
  // Has no list of layouts, so the record itself is read as the only one. Its width of 10 becomes
  // 240, and the missing height becomes the default 408.
  const focus = { bounds: { x: 1.4, width: 10 }, pinned: true };
  // A damaged layout is not dropped but filled with defaults, and the time 5 is replaced because
  // it is no text.
  const board = { layouts: ['damaged'], updatedAt: 5 };
  const memory = readLayoutMemory({ focus, board, clock: focus, notes: null }, at(1));
  const times = { updatedAt: at(1), lastActiveAt: at(1) };
  expect(memory).toEqual({
    focus: {
      layouts: [
        {
          sourceId: null,
          bounds: { x: 1, width: 240, height: 408 },
          pinned: true,
          visible: true,
          fullScreen: false,
          ...times,
        },
      ],
      updatedAt: at(1),
    },
    board: { layouts: [expect.objectContaining({ pinned: false, ...times })], updatedAt: at(1) },
    notes: { layouts: [], updatedAt: at(1) },
  });
});

// First row: x is 1440 - 283 - 24 = 1133, and y is 25 + 875 - 408 - 48 = 444. Each open window
// takes 24 off both. In the last row, the board shrinks to 768 × 543 and stays 16 from the edges.
test.each<[WidgetType, number, number, number, number[]]>([
  ['focus', 1440, 875, 0, [1133, 444, 283, 408]],
  ['focus', 1440, 875, 1, [1109, 420, 283, 408]],
  ['board', 1440, 875, 2, [472, 60, 896, 744]],
  ['board', 800, 575, 0, [16, 41, 768, 543]],
])('the first %s on %i × %i beside %i others', (type, width, height, others, [x, y, w, h]) => {
  const workArea = { x: 0, y: 25, width, height };
  const place = { x, y, width: w, height: h };
  expect(buildInitialBounds(type, workArea, others)).toEqual(place);
});
