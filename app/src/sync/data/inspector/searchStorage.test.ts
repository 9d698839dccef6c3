/*
 * Checks which keys a search returns and which of their entries it keeps, with one open key of
 * three entries and one closed key. The entries come from the real parser, so the search runs on
 * the same shortened texts as elsewhere.
 */
import { expect, test } from 'vitest';
import { parseInspectedValue } from './parseInspectedValue';
import { searchStorage } from './searchStorage';
import type { InspectedKey } from './storageKeys';

/**
 * "rose" is in the stored text twice, but once in a data URL of 1206 characters and once after the
 * first 200 characters of a text. Both places are cut before the search, so it finds nothing.
 */
const entries = parseInspectedValue(
  'nefo-tasks',
  JSON.stringify([
    { text: 'Green tea', image: `data:,${'rose'.repeat(300)}` },
    { text: `Cups ${'.'.repeat(200)} rose`, subtasks: [{ text: 'TEA' }] },
    'Saucer',
  ]),
);
const keys: InspectedKey[] = [
  { key: 'nefo-tasks', size: 1, entries },
  { key: 'nefo-cycle', size: 1, entries: null },
];

// `matches` stays undefined when no entry is left out, as for a key found by its name.
test.each<[string, boolean, [string, string | undefined, number | undefined][]]>([
  [
    '',
    true,
    [
      ['nefo-tasks', '0 1 2', undefined],
      ['nefo-cycle', undefined, undefined],
    ],
  ],
  ['CYCLE', true, [['nefo-cycle', undefined, undefined]]],
  ['tea', true, [['nefo-tasks', '0 1', 2]]],
  ['tasks', false, [['nefo-tasks', '0 1 2', undefined]]],
  ['rose', true, []],
  ['tea', false, []],
])('"%s" (inside entries: %s) finds %j', (text, looksInside, expected) => {
  const found = searchStorage(keys, text, { getLabel: ({ key }) => key, looksInside });
  expect(
    found.map(({ key, entries, matches }) => [
      key,
      entries?.map(({ _originalIndex }) => _originalIndex).join(' '),
      matches,
    ]),
  ).toEqual(expected);
});
