/*
 * Checks where days are placed on the ruler, how wide their press areas are and where long gaps
 * are shortened. Each case gives plain day numbers, in any order, and expects positions in percent
 * from left to right.
 */
import { expect, test } from 'vitest';
import { layoutReferenceTimeline } from './layoutReferenceTimeline';

type Ruler = { positions: number[]; hitWidths: number[]; breaks: number[] };

// For days 0, 1 and 200 on 440 pixels, the gap of 199 counts as 14, so day 1 would stand at 440 /
// 15, about 29 pixels. It is pushed to 44, which is 10%, and the break lies midway between 44 and
// 440, at 55%. A span of exactly 90 days is not shortened yet.
test.each<[string, { days: number[]; width?: number }, Ruler]>([
  ['no day', { days: [] }, { positions: [], hitWidths: [], breaks: [] }],
  ['a single day', { days: [5] }, { positions: [50], hitWidths: [44], breaks: [] }],
  [
    'a few weeks without entries',
    { days: [80, 0, 40] },
    { positions: [0, 50, 100], hitWidths: [44, 44, 44], breaks: [] },
  ],
  [
    'a long time without entries is shortened, and days that are too close are pushed apart',
    { days: [0, 1, 200], width: 440 },
    { positions: [0, 10, 100], hitWidths: [44, 44, 44], breaks: [55] },
  ],
  [
    'a shortened time is as wide as two weeks',
    { days: [0, 14, 200], width: 400 },
    { positions: [0, 50, 100], hitWidths: [44, 44, 44], breaks: [75] },
  ],
  [
    'days at the right end are pushed to the left',
    { days: [0, 79, 80], width: 440 },
    { positions: [0, 90, 100], hitWidths: [44, 44, 44], breaks: [] },
  ],
  [
    'more days than fit',
    { days: [0, 1, 2, 3, 4, 90], width: 100 },
    { positions: [0, 20, 40, 60, 80, 100], hitWidths: [20, 20, 20, 20, 20, 20], breaks: [] },
  ],
])('%s', (_case, { days, width }, ruler) => {
  const { nodes, breaks } = layoutReferenceTimeline(
    days.map((day) => ({ day, date: day })),
    width,
  );
  // Hides the tiny errors of floating-point division, which would fail an exact comparison.
  const round = (numbers: number[]) => numbers.map((number) => Number(number.toFixed(6)));
  expect({
    positions: round(nodes.map(({ position }) => position)),
    hitWidths: round(nodes.map(({ hitWidth }) => hitWidth)),
    breaks: round(breaks),
  }).toEqual(ruler);
});

test('the entries of one day share a place, in the order of their times', () => {
  const evening = { day: 3, date: new Date(2026, 8, 18, 20) };
  const morning = { day: 3, date: new Date(2026, 8, 18, 8) };
  // Null counts as 0 when times are compared, so this entry comes first.
  const untimed = { day: 3, date: null };
  const { nodes } = layoutReferenceTimeline([evening, morning, untimed]);
  expect(nodes.map(({ entries }) => entries)).toEqual([[untimed, morning, evening]]);
});
