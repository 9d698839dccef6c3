import { expect, test } from 'vitest';
import { searchStorage } from './searchStorage';
import type { InspectedKey } from './storageKeys';

const entries = [
  { id: '1', record: { text: 'Green tea', image: `data:,${'rose'.repeat(300)}` } },
  { id: '2', record: { text: `Cups ${'.'.repeat(200)} rose`, subtasks: [{ text: 'TEA' }] } },
  { id: '3', record: 'Saucer' },
];
const keys: InspectedKey[] = [
  { key: 'nefo-tasks', size: 1, entries },
  { key: 'nefo-cycle', size: 1, entries: null },
];

test.each<[string, boolean, [string, string | undefined, number | undefined][]]>([
  [
    '',
    true,
    [
      ['nefo-tasks', '1 2 3', undefined],
      ['nefo-cycle', undefined, undefined],
    ],
  ],
  ['CYCLE', true, [['nefo-cycle', undefined, undefined]]],
  ['tea', true, [['nefo-tasks', '1 2', 2]]],
  ['tasks', false, [['nefo-tasks', '1 2 3', undefined]]],
  ['rose', true, []],
  ['tea', false, []],
])('"%s" (inside entries: %s) finds %j', (text, looksInside, expected) => {
  const found = searchStorage(keys, text, { getLabel: ({ key }) => key, looksInside });
  expect(
    found.map(({ key, entries, matches }) => [
      key,
      entries?.map(({ id }) => id).join(' '),
      matches,
    ]),
  ).toEqual(expected);
});
