import { expect, test } from 'vitest';
import type { BoardItem } from './boardItem';
import { isItemInPartition } from './itemPartition';

test.each<[string, Partial<BoardItem>, string]>([
  ['its own tab', { partition: 'Work', tab: 'Home' }, 'Work'],
  ['the older field', { tab: 'Work' }, 'Work'],
  ['no tab once it has left the older one', { partition: '', tab: 'Work' }, ''],
])('a card is in %s', (_rule, fields, tab) => {
  const item: BoardItem = { id: 1, type: 'text', content: 'Tea', ...fields };
  expect(['Work', 'Home', ''].filter((name) => isItemInPartition(item, name))).toEqual([tab]);
  expect(isItemInPartition(item, null)).toBe(true);
});
