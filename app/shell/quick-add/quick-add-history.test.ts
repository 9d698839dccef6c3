/*
 * Checks order, states, limits and search counts of the quick-add history against lists held in
 * memory, with a fixed current time.
 */
import { expect, test } from 'vitest';
import { getQuickAddHistory } from './quick-add-history';

const NOW = Date.parse('2026-09-18T12:00:00.000Z');
/**
 * Minute 100 is NOW and smaller numbers are earlier: `at(40)` is one hour before NOW.
 */
const at = (minute: number) => new Date(NOW - (100 - minute) * 60_000).toISOString();

/**
 * A key that is left out reads as an empty list.
 */
const readFrom = (stored: Record<string, readonly unknown[]>) =>
  getQuickAddHistory(async (key) => stored[key] ?? [], NOW);

test('the history lists the latest tasks first, each with its current state', async () => {
  const { items } = await readFrom({
    'nefo-tasks': [
      { id: 0, text: ' Tea ', updatedAt: at(10) },
      { id: 'a', text: 'Done', done: true, updatedAt: at(40) },
      { id: 2, text: '  ', updatedAt: at(50) },
      null,
      { id: 3, text: 'No time' },
    ],
    'nefo-archived-tasks': [{ id: 4, text: 'Filed', archivedAt: at(30), createdAt: at(1) }],
    'nefo-cancelled-tasks': [{ id: 5, text: 'Dropped', subtasks: false, cancelledAt: at(20) }],
  });
  // Task 3 has no date at all, so it counts as changed now and comes first. Task 4 is placed by
  // `archivedAt`, not by its older `createdAt`. The blank task and the null are dropped, while the
  // id 0 is kept.
  expect(items).toEqual([
    { id: 3, text: 'No time', subtasks: [], source: 'active', updatedAt: at(100) },
    { id: 'a', text: 'Done', subtasks: [], source: 'completed', updatedAt: at(40) },
    { id: 4, text: 'Filed', subtasks: [], source: 'archived', updatedAt: at(30) },
    { id: 5, text: 'Dropped', subtasks: [], source: 'cancelled', updatedAt: at(20) },
    { id: 0, text: 'Tea', subtasks: [], source: 'active', updatedAt: at(10) },
  ]);
});

test('recent searches count all closed tasks, even those that are too old for the history', async () => {
  const archived = Array.from({ length: 100 }, (_, id) => ({
    id,
    text: id % 2 ? 'Water' : 'Plants',
    subtasks: id === 0 ? [{ id: 'step', text: 'WATERING can' }] : [],
    updatedAt: at(id),
  }));
  const { items, recentSearches } = await readFrom({
    'nefo-tasks': [{ id: 500, text: 'Water', updatedAt: at(0) }],
    'nefo-archived-tasks': archived,
    'nefo-recent-archive-searches': ['water ', 7, ' ', 'b', 'c', 'd', 'e', 'f'],
  });
  // Of 101 tasks the 80 latest remain, ids 99 down to 20.
  expect(items.map(({ id }) => id)).toEqual(Array.from({ length: 80 }, (_, index) => 99 - index));
  expect(recentSearches.map(({ query }) => query)).toEqual(['water ', 'b', 'c', 'd', 'e']);
  // The 50 odd ids match by their text and id 0 by its subtask, which makes 51. The active task
  // 500 is not counted.
  expect(recentSearches[0]?.count).toBe(51);
});
