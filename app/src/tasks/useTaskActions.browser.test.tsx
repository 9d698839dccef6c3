/*
 * Runs the actions of the hook against the three task lists in localStorage. Before each test the
 * hook is rendered with one stored task, and its functions are kept in `actions`. The tests read
 * the storage right after each call, without waiting for a render. They also compare the
 * tombstones, which mark what has left a list, and the sounds played.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { renderHook } from 'vitest-browser-react';
import type { Task, TaskListKey } from '../records/task/task';
import { readTombstones } from '../storage/tombstones';
import { useTaskActions } from './useTaskActions';
import { useTaskList } from './useTaskList';

/**
 * The times and ids expected below need a clock that stands still at this moment.
 */
const now = '2026-09-18T08:24:00.000Z';
const call: Task = { id: 1726640000000, text: 'Call the landlord', order: 3, completedAt: null };
const playSound = vi.fn();
const onComplete = vi.fn();
let actions: ReturnType<typeof useTaskActions>;

beforeEach(async () => {
  vi.clearAllMocks();
  store('nefo-tasks', [call]);
  const { result, rerender } = await renderHook(() => {
    const [tasks, setTasks] = useTaskList('nefo-tasks');
    const [archivedTasks, setArchivedTasks] = useTaskList('nefo-archived-tasks');
    const [cancelledTasks, setCancelledTasks] = useTaskList('nefo-cancelled-tasks');
    const lists = { tasks, setTasks, archivedTasks, setArchivedTasks };
    const all = { ...lists, cancelledTasks, setCancelledTasks };
    // This arrow function is new with each render, yet the actions must stay the same object after
    // the rerender below.
    return useTaskActions({ ...all, playSound, onComplete: (task) => onComplete(task) });
  });
  actions = result.current;
  await rerender();
  expect(result.current).toBe(actions);
});

test('tasks that are added in the same millisecond get ids and places of their own', () => {
  expect(actions.addTask('Buy milk')).toBe(true);
  expect(actions.addTask('Water the plants', { dueDate: '2026-09-19' })).toBe(true);
  const [, milk, plants] = stored('nefo-tasks');
  // The order goes on from 3, the place of the stored task. The second task is added in the same
  // millisecond, so its id is one higher.
  expect(milk).toMatchObject({ id: Date.now(), text: 'Buy milk', done: false, order: 4 });
  expect(plants).toMatchObject({ id: Date.now() + 1, dueDate: '2026-09-19', order: 5 });
  expect(milk).not.toHaveProperty('dueDate');
  expect(playSound.mock.calls).toEqual([['click'], ['click']]);
});

test('a task goes to the archive and back, and a merge leaves it where it is', () => {
  store('nefo-archived-tasks', [{ id: 5, text: 'Older' }]);
  // The id is given as text but stored as a number, and the time gets its milliseconds: 03:04:05Z
  // becomes 03:04:05.000Z.
  expect(actions.completeTask(String(call.id), '2026-01-02T03:04:05Z')).toBe(true);
  expect(stored('nefo-tasks')).toEqual([]);
  expect(stored('nefo-archived-tasks')).toEqual([
    {
      ...call,
      done: true,
      completedAt: '2026-01-02T03:04:05.000Z',
      archivedAt: now,
      updatedAt: now,
    },
    { id: 5, text: 'Older' },
  ]);
  expect(readTombstones()).toEqual({ 'nefo-tasks': { [call.id]: now } });
  expect(onComplete).toHaveBeenCalledExactlyOnceWith(call);

  // The way back clears the times of completion and archiving. It also moves the mark of deletion:
  // the one in nefo-tasks has to go, or a merge could remove the returned task.
  expect(actions.unarchiveTask(call.id)).toBe(true);
  expect(stored('nefo-tasks')).toEqual([{ ...call, done: false, updatedAt: now }]);
  expect(readTombstones()).toEqual({ 'nefo-archived-tasks': { [call.id]: now } });
  expect(playSound.mock.calls).toEqual([['success'], ['click']]);
});

test('a task can change its list even if a device whose clock is ahead has edited it', () => {
  // The last edit is three hours ahead of the clock, 11:24 against 08:24. A move stamped with the
  // plain present would look older than that edit.
  store('nefo-tasks', [{ ...call, updatedAt: '2026-09-18T11:24:00.000Z' }]);
  const moves = [
    [actions.completeTask, 'nefo-archived-tasks'],
    [actions.unarchiveTask, 'nefo-tasks'],
    [actions.cancelTask, 'nefo-cancelled-tasks'],
    [actions.uncancelTask, 'nefo-tasks'],
  ] as const;
  for (const [move, key] of moves) {
    expect(move(call.id)).toBe(true);
    // The marks of deletion in the lists that the task has left must all be older than the task.
    const deletions = Object.values(readTombstones()).map((ids) => ids[call.id] ?? '');
    const [{ updatedAt = '' } = call] = stored(key);
    // ISO times of the same format sort as text. An equal time would fail too.
    expect(deletions.every((deletedAt) => deletedAt < updatedAt)).toBe(true);
  }
});

test('a cancelled task keeps its id and remembers what happened to it', () => {
  expect(actions.cancelTask(call.id)).toBe(true);
  expect(stored('nefo-cancelled-tasks')).toMatchObject([
    { id: call.id, createdAt: call.id, cancelledAt: now, lifecycleEvents: [{ type: 'cancelled' }] },
  ]);
  // The edit reaches the task while it is in the cancelled list, and restoring adds to its events
  // instead of replacing them.
  expect(actions.updateTask(call.id, { text: 'Call again', updatedAt: 'then' })).toBe(true);
  expect(actions.uncancelTask(call.id)).toBe(true);
  const [back] = stored('nefo-tasks');
  expect(back).toMatchObject({ id: call.id, text: 'Call again' });
  expect(back).not.toHaveProperty('cancelledAt');
  expect(back?.lifecycleEvents?.map(({ type }) => type)).toEqual(['cancelled', 'restored']);
  expect(playSound.mock.calls).toEqual([['deduct'], ['save'], ['click']]);
});

test('ticking a task, and archiving or deleting a bingo cell, has an effect only once', () => {
  expect(actions.markTaskDone(call.id)).toBe(true);
  expect(actions.markTaskDone(call.id)).toBe(false);
  expect(stored('nefo-tasks')).toEqual([{ ...call, done: true, completedAt: now, updatedAt: now }]);
  expect(onComplete).toHaveBeenCalledExactlyOnceWith(call);

  const cells = [{ id: 'bingo-1-0', text: 'Stretch', done: true }];
  // Both calls return true, as the second finds the cell archived already, but only one copy is
  // stored.
  expect([actions.archiveBingoRecords(cells), actions.archiveBingoRecords(cells)]).toEqual([
    true,
    true,
  ]);
  expect(stored('nefo-archived-tasks')).toEqual(cells);
  expect(actions.deleteArchivedTask('bingo-1-0')).toBe(true);
  expect(actions.deleteArchivedTask('bingo-1-0')).toBe(false);
  expect(readTombstones()).toEqual({ 'nefo-archived-tasks': { 'bingo-1-0': now } });
  expect(playSound.mock.calls).toEqual([['success'], ['deduct']]);
});

test('when the archive cannot be stored, no task leaves its list, nor does the next merge remove it', () => {
  store('nefo-archived-tasks', [{ id: 5, text: 'Older' }]);
  // Taken before the spy is set, as the mock would otherwise call itself for the other keys.
  const write = Storage.prototype.setItem;
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(function (this: Storage, key, text) {
    if (key === 'nefo-archived-tasks') throw new Error('The storage is full');
    write.call(this, key, text);
  });
  expect(actions.completeTask(call.id)).toBe(false);
  expect(actions.deleteArchivedTask(5)).toBe(false);
  expect(actions.completeTask(9)).toBe(false);
  expect(stored('nefo-tasks')).toEqual([call]);
  // A mark of deletion without a stored copy in the archive could make the next merge lose the
  // task altogether.
  expect(readTombstones()).toEqual({});
  expect(playSound).not.toHaveBeenCalled();
  // clearAllMocks forgets calls but keeps the failing setItem, so the spy is removed here.
  vi.restoreAllMocks();
});

test('a caller can choose the ids, and is told why nothing was added', () => {
  const give = (id: number | string) => () => ({ ok: true, id }) as const;
  expect(actions.addTaskWithResult('Buy milk', give(7))).toEqual({ ok: true, id: '7' });
  // The id 7 already belongs to 'Buy milk', so A gets 8. B gets 10, as the line '- a' under A uses
  // up 9 without being a task of the list itself.
  expect(actions.addBrainDumpWithResult('A\n- a\nB', give(7))).toEqual({
    ok: true,
    id: '8',
    ids: ['8', '10'],
  });
  // Dumped tasks go to the top in their own order, a single added one to the end.
  const texts = ['A', 'B', call.text, 'Buy milk'];
  expect(stored('nefo-tasks').map(({ text }) => text)).toEqual(texts);

  const refuse = () => ({ ok: false, reason: 'used_up' }) as const;
  expect(actions.addTaskWithResult('   ', give(9))).toEqual({ ok: false, reason: 'invalid' });
  expect(actions.addTaskWithResult('C', give(''))).toEqual({ ok: false, reason: 'invalid' });
  expect(actions.addBrainDumpWithResult('C', refuse)).toEqual({ ok: false, reason: 'used_up' });
  // Text that cannot be parsed makes the action fail instead of being taken for an empty list.
  localStorage.setItem('nefo-tasks', 'no JSON');
  expect(actions.addTaskWithResult('C', give(9))).toEqual({ ok: false, reason: 'save_failed' });
  expect(playSound.mock.calls).toEqual([['click'], ['click']]);
});

function stored(key: TaskListKey): Task[] {
  return JSON.parse(localStorage.getItem(key) ?? '[]');
}

function store(key: TaskListKey, tasks: readonly Task[]) {
  localStorage.setItem(key, JSON.stringify(tasks));
}
