/*
 * Checks that search ignores case, accepts a blank query, skips the address of a link and looks no
 * deeper than the direct sub-tasks.
 */
import { expect, test } from 'vitest';
import { taskMatchesSearch } from './taskMatchesSearch';

test.each([
  [' ', true],
  ['TEA', true],
  ['green', true],
  ['leaves', false],
  ['tavrin', false],
  ['1750', false],
])('a search for %j finds the task: %j', (query, isFound) => {
  const task = {
    id: 1,
    text: 'Buy [tea](tavrin://board/1750)',
    subtasks: [{ id: 2, text: 'Green', subtasks: [{ id: 3, text: 'Leaves' }] }],
  };
  expect(taskMatchesSearch(task, query)).toBe(isFound);
});
