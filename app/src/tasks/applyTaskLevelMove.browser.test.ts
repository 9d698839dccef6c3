/*
 * Moves a task into another one and out again in a list that is really stored, and checks the
 * result, the list and the deletion marks after each move. The steps build on one another, so
 * their order matters.
 */
import { expect, test, vi } from 'vitest';
import { renderHook } from 'vitest-browser-react';
import { useAsyncStickyState } from '../hooks/useAsyncStickyState';
import type { Task } from '../records/task/task';
import { readTombstones } from '../storage/tombstones';
import { applyTaskLevelMove } from './applyTaskLevelMove';

const now = '2026-09-18T08:24:00.000Z';

test('a merge cannot bring back a demoted task, but keeps a promoted one', async () => {
  localStorage.setItem('nefo-tasks', '[{"id":1,"text":"Move house"},{"id":2,"text":"Pack"}]');
  const { result, act } = await renderHook(() =>
    useAsyncStickyState<readonly Task[]>([], 'nefo-tasks'),
  );
  const move = (direction: 'demote' | 'promote') =>
    applyTaskLevelMove({ direction, parentId: 1, sourceId: 2, now, setTasks: result.current[1] });

  await act(() => expect(move('demote').ok).toBe(true));
  expect(result.current[0]).toMatchObject([{ id: 1, subtasks: [{ id: 2 }] }]);
  expect(readTombstones()).toEqual({ 'nefo-tasks': { 2: now } });
  // Task 2 is a sub-task by now, so there is no such task left to demote.
  expect(move('demote')).toMatchObject({ ok: false, reason: 'conflict' });

  await act(() => expect(move('promote').ok).toBe(true));
  expect(result.current[0]).toMatchObject([{ id: 1, subtasks: [] }, { id: 2 }]);
  expect(readTombstones()).toEqual({});

  // One refused write is enough to call off the whole move, and both tasks stay in the list.
  vi.spyOn(Storage.prototype, 'setItem').mockImplementationOnce(() => {
    throw new Error('The storage is full');
  });
  expect(move('demote')).toEqual({ ok: false, reason: 'save_failed' });
  expect(result.current[0]).toHaveLength(2);
  vi.restoreAllMocks();
});
