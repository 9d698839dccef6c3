/*
 * Checks the pure functions behind the result list: scoring, merging added with stored tasks,
 * ordering, limits and the wording of ages. Dates are counted back from one fixed instant, so the
 * day of the run does not matter.
 */
import { expect, test } from 'vitest';
import { buildItems, formatRelative, type HistoryItem, scoreMatch } from './quickAddRows';

const NOW = Date.parse('2026-09-18T08:24:00.000Z');
const item = (id: number, text: string, secondsAgo = 0): HistoryItem => ({
  id,
  text,
  subtasks: [],
  source: 'active',
  updatedAt: new Date(NOW - secondsAgo * 1000).toISOString(),
});
/**
 * `Errands` does not match `tea`, so the score comes from the step alone: 90 - 3 for `Teapot`,
 * less 5 for a step, is 82.
 */
const step = (text: string) => ({ ...item(0, 'Errands'), subtasks: [{ id: 1, text }] });

test.each([
  ['any text', item(1, 'Tea'), ' ', 1],
  ['the same text', item(1, 'TEA'), 'tea ', 120],
  ['its beginning', item(1, 'Teapot'), 'tea', 87],
  ['the beginning of a long text', item(1, `Tea ${'x'.repeat(90)}`), 'tea', 70],
  ['a part', item(1, 'A tea'), 'tea', 62],
  ['its letters in the same order', item(1, 'Take eggs away'), 'tea', 33],
  ['its letters in another order', item(1, 'Eat'), 'tea', 0],
  ['a letter once that was typed twice', item(1, 'Tea'), 'teaa', 0],
  ['a step', step('Teapot'), 'tea', 82],
  ['the address of a link', item(1, '[Milk](tavrin://task/1)'), 'task', 0],
])('%s', (_what, task, query, score) => {
  expect(scoreMatch(task, query)).toBe(score);
});

const show = (typed: string, known: Partial<Parameters<typeof buildItems>[1]>) =>
  buildItems(typed, { historyItems: [], sessionItems: [], isHistoryVisible: false, ...known }).map(
    (row) => ('id' in row ? row.id : row.source),
  );

test('an added task is shown once, before and after it is stored', () => {
  // The main window has stored the newest task without its date, and not yet stored the second one.
  const sessionItems = [item(3, 'Tea @tomorrow'), item(2, 'Tea', 1), item(1, 'Tea', 2)];
  // Task 2 must not take the stored `Tea` of task 1 as its own, though text and time fit: that
  // row's id belongs to another added task.
  const historyItems = [item(3, 'Tea'), item(1, 'Tea', 2), item(0, 'Old', 90)];
  expect(show('', { sessionItems })).toEqual([3, 2, 1]);
  expect(show('', { sessionItems, historyItems })).toEqual([3, 2, 1]);
  expect(show('tea', { sessionItems, historyItems })).toEqual([3, 2, 1]);
  expect(show('', { sessionItems, historyItems, isHistoryVisible: true })).toEqual([3, 2, 1, 0]);

  // No id fits here, so text and time decide. The row 4 seconds away is within the limit of 5 and
  // replaces the added task; the one 6 seconds away is not.
  const renamed = [item(7, 'tea ', 4), item(8, 'Tea', 6)];
  expect(show('', { sessionItems: [item(3, 'Tea')], historyItems: renamed })).toEqual([7]);
});

test('a new text comes first, and then the best and latest matches', () => {
  const historyItems = [item(1, 'Buy tea', 9), item(2, 'Teapot', 8), item(3, 'Buy tea', 7)];
  // `Teapot` begins with the text and scores 87. Both `Buy tea` rows score 64 - 4 = 60, so the
  // later one leads.
  expect(show(' Tea', { historyItems })).toEqual(['create', 2, 3, 1]);
  expect(show('TEAPOT ', { historyItems })).toEqual([2]);
  const many = Array.from({ length: 20 }, (_, id) => item(id, `Tea ${id % 10}`, id));
  // Eight matches at most, and the row for the new text.
  expect(show('tea', { historyItems: many })).toHaveLength(9);
  expect(show('', { historyItems: many, isHistoryVisible: true })).toHaveLength(10);
});

test.each([
  [-600, '刚刚'],
  [29, '刚刚'],
  [30, '1 分钟前'],
  [59 * 60, '59 分钟前'],
  [60 * 60, '1 小时前'],
  [24 * 3600, '1 天前'],
  [29 * 86_400, '29 天前'],
  [30 * 86_400, '8月19日'],
])('%i seconds ago', (seconds, label) => {
  expect(formatRelative(new Date(NOW - seconds * 1000).toISOString(), NOW)).toBe(label);
  expect(formatRelative('soon', NOW)).toBe('之前');
});
