/*
 * Checks the repair of a stored board and the counts on its tabs. Each repair case runs twice, the
 * second time on the result of the first with another time, to show that a repaired board is left
 * alone. The helpers fill in whatever a case does not name, so each case shows only the fields
 * that matter to it.
 */
import { expect, test } from 'vitest';
import { ARCHIVED_PARTITION_ID } from '../../records/card/boardArchive';
import type { BoardItem } from '../../records/card/boardItem';
import { ALL_TAB_ID } from '../../records/card/boardTabs';
import { countTabs, repairBoard, type StoredBoard } from './tabRules';

const NOW = '2026-09-18T08:24:00.000Z';
/**
 * The default `updatedAt` tells the repairs apart: a card whose tab name is only tidied keeps
 * `before`, while one that gets archived is stamped with `NOW`.
 */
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
    'the tab with all cards is removed from the start of the list',
    { userTabs: ['全部', 'Work', 'All'], items: [card({ partition: 'All' })] },
    { userTabs: ['Work', 'All'], items: [card({ partition: 'All' })] },
  ],
  [
    'the missing tab of a card is added at the end of the list, unless the card is archived',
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
    'a card whose tab is archived is archived as well',
    { userTabs: ['Old'], archivedTabs: ['Old'], items: [card({ partition: 'Old' })] },
    {
      archivedTabs: ['Old'],
      items: [card({ partition: 'Old', archivedAt: NOW, updatedAt: NOW })],
    },
  ],
  [
    'the older field for the tab is replaced, and blanks around its name are removed',
    {
      userTabs: ['Work'],
      items: [card({ tab: 'Work' }), card({ tab: 'Old', partition: 'Work ' })],
    },
    { userTabs: ['Work'], items: [card({ partition: 'Work' }), card({ partition: 'Work' })] },
  ],
])('%s', (_rule, before, after) => {
  const repaired = repairBoard(board(before), NOW);
  // Lists that a case leaves out are expected to be empty, so `Old` must also have left `userTabs`
  // in the case of the archived tab.
  expect(repaired).toEqual(board(after));
  // Each window repairs the board, so a repaired board must stay as it is, or windows would make
  // each other repair it for ever.
  const again = repairBoard(repaired, 'later');
  expect(again).toEqual(repaired);
  // Equal contents are not enough here: the very same list must come back, which happens only if
  // `repairItems` finds nothing to do and returns early.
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
  // The card in `Old` is not archived itself, but its tab is, so it counts for the archive and for
  // `Old` but not among all cards. The archived card in `Work` counts for the archive alone, which
  // leaves `Work` with 1.
  expect(counts).toEqual({
    [ALL_TAB_ID]: 2,
    [ARCHIVED_PARTITION_ID]: 2,
    Work: 1,
    Empty: 0,
    Old: 1,
  });
});
