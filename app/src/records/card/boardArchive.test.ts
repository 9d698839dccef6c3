/*
 * Checks how cards enter and leave the archive, and what happens to their tabs on the way. A card
 * counts as archived through its own time or through its tab, so the tests pass lists of existing
 * and of archived tabs beside the cards. Times are handed in as fixed texts, which keeps the
 * results independent of the clock.
 */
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

// Each row gives the fields before and after one toggle. A card that comes back has its tab
// written to `partition`, even if it was read from `tab`. The tab `Old` is archived and not among
// the existing tabs, so the card loses it; otherwise it would still count as archived.
test.each<[string, Partial<BoardItem>, Partial<BoardItem>]>([
  ['keeps its tab when it is archived', { tab: 'Work' }, { tab: 'Work', archivedAt: NOW }],
  [
    'returns to its tab',
    { tab: 'Work', archivedAt: EARLIER },
    { partition: 'Work', archivedAt: null },
  ],
  [
    'returns without a tab if its tab was deleted',
    { partition: 'Gone', archivedAt: EARLIER },
    { archivedAt: null },
  ],
  ['leaves its tab if that is archived', { partition: 'Old' }, { archivedAt: null }],
])('a card %s', (_rule, before, after) => {
  const toggled = toggleItemArchive(card(before), ['Work'], ['Old'], NOW);
  // The strict comparison also fails on fields that are present but undefined, so a lost tab must
  // be removed from the card, not blanked.
  expect(toggled).toStrictEqual(card({ ...after, updatedAt: NOW }));
  expect(isItemInArchive(toggled, ['Old'])).toBe(Boolean(after.archivedAt));
});

test('archives the selected cards, but keeps the time at which others were archived before', () => {
  const cards = [
    card({ id: 1, partition: 'Work' }),
    card({ id: '2', tab: 'Work', archivedAt: EARLIER }),
    card({ id: 3 }),
  ];
  const times = (items: BoardItem[]) => items.map(({ archivedAt }) => archivedAt);
  // The second card is in the same tab through its older field, yet keeps its earlier time. The
  // third has no tab and is passed through unchanged.
  expect(times(archiveItemsInPartitions(cards, ['Work'], NOW))).toEqual([NOW, EARLIER, undefined]);
});

test('the stored name of the archive stays the same for all versions', () => {
  expect(ARCHIVED_PARTITION_ID).toBe('__tavrin_archived_items__');
});

test('removes only the tabs whose cards are all archived', () => {
  const cards = [
    card({ partition: 'Done', archivedAt: EARLIER }),
    card({ partition: 'Mixed', archivedAt: EARLIER }),
    card({ partition: 'Mixed' }),
  ];
  // `Empty` stays because no card names it, and `Mixed` because one of its two cards is still
  // open.
  expect(pruneArchivedTabs(['Done', 'Mixed', 'Empty'], cards)).toEqual(['Mixed', 'Empty']);
});
