/*
 * Passes stored lists to readStoredWidgets and compares the ids that remain. Of 'b' and 'd', which
 * were active at the same time, the later entry wins.
 */
import { expect, test } from 'vitest';
import { readStoredWidgets } from './stored-widgets';

const NOW = '2026-03-28T00:00:00.000Z';
const at = (day: number) => ({ lastActiveAt: `2026-03-0${day}T00:00:00.000Z` });

test.each<[string, unknown, string[]]>([
  ['a file that is no list', { id: 'a', type: 'focus' }, []],
  ['damaged entries', [null, 7, { id: '', type: 'focus' }, { id: 'a', type: 'clock' }], []],
  [
    'two of a kind',
    [
      { id: 'a', type: 'focus', ...at(2) },
      { id: 'b', type: 'board', ...at(1) },
      { id: 'c', type: 'focus', ...at(1) },
      { id: 'd', type: 'board', ...at(1) },
    ],
    ['a', 'd'],
  ],
  [
    'two with one id',
    [
      { id: 'a', type: 'focus' },
      { id: 'a', type: 'board' },
    ],
    ['a'],
  ],
])('%s', (_case, stored, ids) => {
  // Order counts as well: 'd' takes the position of 'b', the first of its kind, behind 'a'.
  expect(readStoredWidgets(stored, NOW).map(({ id }) => id)).toEqual(ids);
});
