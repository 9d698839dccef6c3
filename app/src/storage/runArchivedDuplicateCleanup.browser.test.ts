/*
 * Checks that copies leave the archive and are noted as deleted, first with a setter that can
 * refuse to store, then through the mounted hook with its real state.
 */
import { expect, test } from 'vitest';
import { renderHook } from 'vitest-browser-react';
import type { Task } from '../records/task/task';
import { afterFirstScreen } from '../services/afterFirstScreen';
import { useTaskLists } from '../tasks/useTaskLists';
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

  // A refused list leaves no tombstone and does not count as the one run, or the next call would
  // do nothing.
  expect(clean(false)).toEqual({ didRun: false, tasks: archivedTasks, removedIds: [] });
  expect(readTombstones()).toEqual({});

  // Task 8 is only in the list handed to `update`, so the result must come from there and not from
  // `archivedTasks`.
  expect(clean(true)).toEqual({ didRun: true, tasks: [task(5), task(8)], removedIds: [5.5] });
  expect(readTombstones()).toEqual({ 'nefo-archived-tasks': { 5.5: expect.any(String) } });

  expect(clean(true).didRun).toBe(false);
});

test('copies that come while the page is open are cleaned, too', async () => {
  const { result, act } = await renderHook(useTaskLists);
  // The first cleanup runs late, and finds nothing.
  await afterFirstScreen();
  // Gives the late first run time to end, so that it can't be what removes the copy added below.
  await new Promise((resolve) => setTimeout(resolve, 500));
  await act(() => result.current.setArchivedTasks(() => [task(5), task(5.5)]));
  await expect.poll(() => result.current.archivedTasks).toEqual([task(5)]);
});
