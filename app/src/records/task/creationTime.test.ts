/*
 * Checks which time counts as the creation of a record: a readable stored time comes first, then
 * an id that is itself a time, unless the task has a history that replaced its id.
 */
import { expect, test } from 'vitest';
import { getItemCreatedAt, getTaskDisplayCreatedAt } from './creationTime';

/**
 * Thirteen digits, the length an id needs to be read as a time.
 */
const id = 1_789_000_000_000;

test.each([
  ['the stored time, as it is stored', { id, createdAt: '2026/9/1' }, '2026/9/1'],
  ['the time in the id, when the stored one is unreadable', { id, createdAt: 'soon' }, id],
  ['the time in an id that is a text', { id: String(id) }, id],
  ['none, when the id is no time', { id: 17 }, undefined],
])('the creation time of a record is %s', (_rule, item, createdAt) => {
  expect(getItemCreatedAt(item)).toBe(createdAt);
});

test('the new id of a restored task is not taken for its creation time', () => {
  // Empty lists are no history, so the id still counts here.
  const task = { id, text: '', previousTaskIds: [], lifecycleEvents: [] };
  expect(getTaskDisplayCreatedAt(task)).toBe(id);
  expect(getTaskDisplayCreatedAt({ ...task, previousTaskIds: ['5'] })).toBeUndefined();
  expect(
    getTaskDisplayCreatedAt({ ...task, cancelledFrom: 'nefo-tasks', createdAt: '2026-09-01' }),
  ).toBe('2026-09-01');
});
