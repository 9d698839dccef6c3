import { expect, test } from 'vitest';
import type { Task } from '../records/task/task';
import { runArchivedDuplicateCleanup } from './runArchivedDuplicateCleanup';
import { readTombstones } from './tombstones';

const task = (id: number): Task => ({ id, text: 'Rest', done: true });

test('cleans the archive once, and only when the list could be stored', () => {
  const archivedTasks = [task(5), task(5.5)];
  const clean = (isStored: boolean) =>
    runArchivedDuplicateCleanup({
      archivedTasks,
      // Another window has archived one more meanwhile.
      setArchivedTasks: (update) => isStored && update([...archivedTasks, task(8)]).length === 2,
    });

  expect(clean(false)).toEqual({ didRun: false, tasks: archivedTasks, removedIds: [] });
  expect(readTombstones()).toEqual({});

  expect(clean(true)).toEqual({ didRun: true, tasks: [task(5), task(8)], removedIds: [5.5] });
  expect(readTombstones()).toEqual({ 'nefo-archived-tasks': { 5.5: expect.any(String) } });

  expect(clean(true).didRun).toBe(false);
});
