/*
 * Checks that an archived task whose id is already among the active ones is left out, even if one
 * id is a number and the other a text.
 */
import { expect, test } from 'vitest';
import type { Task } from '../task/task';
import { withArchivedReferenceTasks } from './referenceTasks';

test('archived tasks follow the active ones, and stay the same objects until they change', () => {
  const active: Task[] = [{ id: 1, text: 'Tea' }];
  const archived: Task[] = [
    { id: '1', text: 'Old tea' },
    { id: 2, text: 'Rum' },
  ];
  const joined = withArchivedReferenceTasks(active, archived);
  expect(joined).toEqual([active[0], { id: 2, text: 'Rum', referenceArchived: true }]);
  expect(withArchivedReferenceTasks(active, archived)).toBe(joined);
  // The new active list forces a new join, but the marked copy belongs to the unchanged archived
  // task.
  expect(withArchivedReferenceTasks([...active], archived)[1]).toBe(joined[1]);
});
