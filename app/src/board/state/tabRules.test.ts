import { expect, test } from 'vitest';
import { ARCHIVED_PARTITION_ID } from '../../records/card/boardArchive';
import type { BoardItem } from '../../records/card/boardItem';
import { ALL_TAB_ID } from '../boardProps';
import { countTabs, repairBoard, type StoredBoard } from './tabRules';

const NOW = '2026-09-18T08:24:00.000Z';
const card = (fields: Partial<BoardItem>): BoardItem => ({
  id: 1,
  type: 'text',
  content: 'Tea',
  updatedAt: 'before',
  ...fields,
});
const board = (fields: Partial<StoredBoard>): StoredBoard => ({
  items: [],
  userTabs: [],
  archivedTabs: [],
  ...fields,
});

test.each<[string, Partial<StoredBoard>, Partial<StoredBoard>]>([
  [
    'the tab with all cards is none of the list',
    { userTabs: ['全部', 'Work', 'All'], items: [card({ partition: 'All' })] },
    { userTabs: ['Work', 'All'], items: [card({ partition: 'All' })] },
  ],
  [
    'a tab that a card from elsewhere brings stands last, and one whose cards are archived not',
    {
      userTabs: ['Work'],
      items: [card({ partition: 'Home' }), card({ partition: 'Old', archivedAt: NOW })],
    },
    {
      userTabs: ['Work', 'Home'],
      items: [card({ partition: 'Home' }), card({ partition: 'Old', archivedAt: NOW })],
    },
  ],
  [
    'a card goes into the archive after its tab',
    { userTabs: ['Old'], archivedTabs: ['Old'], items: [card({ partition: 'Old' })] },
    {
      archivedTabs: ['Old'],
      items: [card({ partition: 'Old', archivedAt: NOW, updatedAt: NOW })],
    },
  ],
  [
    'an older field for the tab gives way',
    {
      userTabs: ['Work'],
      items: [card({ tab: 'Work' }), card({ tab: 'Old', partition: 'Work ' })],
    },
    { userTabs: ['Work'], items: [card({ partition: 'Work' }), card({ partition: 'Work' })] },
  ],
])('%s', (_rule, before, after) => {
  const repaired = repairBoard(board(before), NOW);
  expect(repaired).toEqual(board(after));
  // Each window repairs what it sees, and none of them must start another one.
  const again = repairBoard(repaired, 'later');
  expect(again).toEqual(repaired);
  expect(again.items).toBe(repaired.items);
});

test('each tab counts the cards that it shows', () => {
  const items = [
    card({}),
    card({ partition: 'Work' }),
    card({ partition: 'Work', archivedAt: NOW }),
    card({ partition: 'Old' }),
  ];
  const counts = countTabs(board({ items, userTabs: ['Work', 'Empty'], archivedTabs: ['Old'] }));
  expect(counts).toEqual({
    [ALL_TAB_ID]: 2,
    [ARCHIVED_PARTITION_ID]: 2,
    Work: 1,
    Empty: 0,
    Old: 1,
  });
});
