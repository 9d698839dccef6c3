/*
 * Checks that tab names can be read from the different shapes in which they may be stored, and
 * that the fallback is used only when no list is found.
 */
import { expect, test } from 'vitest';
import { getBoardTabName, normalizeTabList } from './boardTabs';

// In the list turned into a record, JavaScript yields whole-number keys in ascending order, so
// `Work` at 0 precedes `Home` at 1. The key `x` is no position, and 7 is no name.
test.each<[string, unknown, string[]]>([
  ['a plain list', ['Work', 'Home'], ['Work', 'Home']],
  ['a list with the time of its change', { tabs: ['Work'], updatedAt: 5, _members: {} }, ['Work']],
  ['records', [{ id: 1, name: 'Work' }, 'Home', { name: 'Home' }, {}, 7], ['Work', 'Home']],
  [
    'a list of records with the time of its change',
    { tabs: [{ name: 'Work' }], updatedAt: 5 },
    ['Work'],
  ],
  [
    'a list that was turned into a record',
    { 1: 'Home', x: 'No', 0: 'Work', 2: 7 },
    ['Work', 'Home'],
  ],
  ['a record without names', { updatedAt: 5 }, ['Inbox']],
  ['nothing', null, ['Inbox']],
])('reads the tabs of %s', (_form, stored, tabs) => {
  expect(normalizeTabList(stored, ['Inbox'])).toEqual(tabs);
});

test('reads a tab’s name from a text and from a record', () => {
  expect([' Work ', { name: 'Home ' }, ['Work'], 7, null].map(getBoardTabName)).toEqual([
    'Work',
    'Home',
    '',
    '',
    '',
  ]);
});
