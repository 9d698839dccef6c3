import { expect, test } from 'vitest';
import {
  ARCHIVED_PARTITION_ID,
  archiveItemsInPartitions,
  isItemInArchive,
  pruneArchivedTabs,
  toggleItemArchive,
} from './boardArchive';
import type { BoardItem } from './boardItem';

const NOW = '2026-09-18T08:24:00.000Z';
const EARLIER = '2026-01-02T03:04:05.000Z';
const card = (fields: Partial<BoardItem>): BoardItem => ({
  id: 1,
  type: 'text',
  content: 'Tea',
  ...fields,
});

test.each<[string, Partial<BoardItem>, Partial<BoardItem>]>([
  ['goes into the archive with its tab', { tab: 'Work' }, { tab: 'Work', archivedAt: NOW }],
  [
    'comes back to its tab',
    { tab: 'Work', archivedAt: EARLIER },
    { partition: 'Work', archivedAt: null },
  ],
  [
    'comes back without a tab that is gone',
    { partition: 'Gone', archivedAt: EARLIER },
    { archivedAt: null },
  ],
  ['leaves a tab that is archived', { partition: 'Old' }, { archivedAt: null }],
])('a card %s', (_rule, before, after) => {
  const toggled = toggleItemArchive(card(before), ['Work'], ['Old'], NOW);
  expect(toggled).toStrictEqual(card({ ...after, updatedAt: NOW }));
  expect(isItemInArchive(toggled, ['Old'])).toBe(Boolean(after.archivedAt));
});

test('archives the chosen cards, and keeps the time of those already archived', () => {
  const cards = [
    card({ id: 1, partition: 'Work' }),
    card({ id: '2', tab: 'Work', archivedAt: EARLIER }),
    card({ id: 3 }),
  ];
  const times = (items: BoardItem[]) => items.map(({ archivedAt }) => archivedAt);
  expect(times(archiveItemsInPartitions(cards, ['Work'], NOW))).toEqual([NOW, EARLIER, undefined]);
});

test('the archive as the chosen tab is found again by every version', () => {
  expect(ARCHIVED_PARTITION_ID).toBe('__tavrin_archived_items__');
});

test('drops only the tabs whose cards are all archived', () => {
  const cards = [
    card({ partition: 'Done', archivedAt: EARLIER }),
    card({ partition: 'Mixed', archivedAt: EARLIER }),
    card({ partition: 'Mixed' }),
  ];
  expect(pruneArchivedTabs(['Done', 'Mixed', 'Empty'], cards)).toEqual(['Mixed', 'Empty']);
});
