/*
 * Checks against real localStorage that storing a board raises the revision of the changed card
 * alone, and that a store which fails leaves the old text as it was.
 */
import { expect, test } from 'vitest';
import type { BoardItem } from '../records/card/boardItem';
import { writeStorageList } from './writeStorageList';

const KEY = 'nefo-pasteboard';

test('a stored board carries a stamp for each card that was changed', () => {
  const readCards = (): BoardItem[] => JSON.parse(localStorage.getItem(KEY) ?? '[]');
  const card = (id: number): BoardItem => ({ id, type: 'text', content: 'Soup' });
  writeStorageList(KEY, [card(1), card(2)]);
  const [first, second] = readCards() as [BoardItem, BoardItem];

  // The first card goes back exactly as it was read, stamp included, so just the second counts as
  // changed.
  writeStorageList(KEY, [first, { ...second, content: 'Salad' }]);
  const [unchanged, changed] = readCards();
  expect(unchanged).toEqual(first);
  expect(changed?._boardSync?.revision).toBe(Number(second._boardSync?.revision) + 1);

  localStorage.setItem(KEY, 'unreadable');
  expect(() => writeStorageList(KEY, [])).toThrow();
  expect(localStorage.getItem(KEY)).toBe('unreadable');
});
