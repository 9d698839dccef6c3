import { expect, test } from 'vitest';
import { getBoardTabName, normalizeTabList } from './boardTabs';

test.each<[string, unknown, string[]]>([
  ['a plain list', ['Work', 'Home'], ['Work', 'Home']],
  ['a stamped list', { tabs: ['Work'], updatedAt: 5, _members: {} }, ['Work']],
  ['records', [{ id: 1, name: 'Work' }, 'Home', { name: 'Home' }, {}, 7], ['Work', 'Home']],
  ['a stamped list of records', { tabs: [{ name: 'Work' }], updatedAt: 5 }, ['Work']],
  ['a list spread into a record', { 1: 'Home', x: 'No', 0: 'Work', 2: 7 }, ['Work', 'Home']],
  ['a record without names', { updatedAt: 5 }, ['Inbox']],
  ['nothing', null, ['Inbox']],
])('reads the tabs of %s', (_form, stored, tabs) => {
  expect(normalizeTabList(stored, ['Inbox'])).toEqual(tabs);
});

test('reads a tab name in both of its forms', () => {
  expect([' Work ', { name: 'Home ' }, ['Work'], 7, null].map(getBoardTabName)).toEqual([
    'Work',
    'Home',
    '',
    '',
    '',
  ]);
});
