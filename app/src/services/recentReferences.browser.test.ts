/*
 * Checks through real local storage that the list drops damaged entries, moves a repeated
 * reference to the front and stops at thirty.
 */
import { expect, test } from 'vitest';
import { readRecentReferences, rememberRecentReference } from './recentReferences';

test('the last thirty references are remembered without repetitions', () => {
  localStorage.setItem('nefo-recent-references', '[7, "task:1", "task:2"]');
  rememberRecentReference({ kind: 'task', id: 2 });
  expect(readRecentReferences()).toEqual(['task:2', 'task:1']);

  // Thirty boards and the two tasks make 32, so the tasks drop out.
  for (let id = 1; id <= 30; id++) {
    rememberRecentReference({ kind: 'board', sourceId: String(id) });
  }
  expect(readRecentReferences()).toHaveLength(30);
  expect(readRecentReferences()[0]).toBe('board:30');
});
