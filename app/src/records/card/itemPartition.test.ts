/*
 * Checks which of its two fields decides a card's tab.
 */
import { expect, test } from 'vitest';
import type { BoardItem } from './boardItem';
import { isItemInPartition } from './itemPartition';

test.each<[string, Partial<BoardItem>, string]>([
  ['the tab in `partition`', { partition: 'Work', tab: 'Home' }, 'Work'],
  ['the tab in the older field `tab`', { tab: 'Work' }, 'Work'],
  ['no tab if `partition` is empty', { partition: '', tab: 'Work' }, ''],
])('a card is in %s', (_rule, fields, tab) => {
  const item: BoardItem = { id: 1, type: 'text', content: 'Tea', ...fields };
  // Filtering all three names shows that the card is in exactly one of them; the empty name stands
  // for having no tab.
  expect(['Work', 'Home', ''].filter((name) => isItemInPartition(item, name))).toEqual([tab]);
  expect(isItemInPartition(item, null)).toBe(true);
});
