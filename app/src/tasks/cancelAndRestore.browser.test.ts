/*
 * Runs a cancel and then a restore against the real page storage, with list setters taken from
 * rendered hooks. The `cancel` and `restore` helpers read the lists afresh at each call, so a test
 * can change storage in between, as another window would. `intercept` makes a chosen write fail or
 * slips an edit in after it, which shows what remains when either operation stops half-way. The
 * receipt from `cancel` is what connects the two operations.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { renderHook } from 'vitest-browser-react';
import { useAsyncStickyState } from '../hooks/useAsyncStickyState';
import type { Task, TaskListKey } from '../records/task/task';
import { readTombstones } from '../storage/tombstones';
import { findTaskByReference } from '../utils/taskIdentity';
import { type CancelReceipt, cancelTaskWithReceipt } from './cancelTaskWithReceipt';
import type { SetTaskList } from './changeTaskList';
import { restoreCancelledTask } from './restoreCancelledTask';

const now = '2026-09-18T08:24:00.000Z';
const later = '2026-09-18T08:25:00.000Z';
const call: Task = { id: 1726640000000, text: 'Call the landlord' };
/**
 * The former id 1001 here and the deletion mark for 1000 in `beforeEach` are both taken. With
 * `startId` 1000, the cancelled copy therefore gets 1002, the id that the tests expect.
 */
const water: Task = { id: 2, text: 'Water the plants', previousTaskIds: ['1001'] };

let setters: Record<TaskListKey, SetTaskList>;

beforeEach(async () => {
  // Storage is filled before the hooks render, so that they start from these lists.
  store('nefo-tasks', [call, water]);
  store('nefo-deleted-ids', { 'nefo-pasteboard': { 1000: now } });
  const { result } = await renderHook(() => ({
    'nefo-tasks': useAsyncStickyState<readonly Task[]>([], 'nefo-tasks')[1],
    'nefo-archived-tasks': useAsyncStickyState<readonly Task[]>([], 'nefo-archived-tasks')[1],
    'nefo-cancelled-tasks': useAsyncStickyState<readonly Task[]>([], 'nefo-cancelled-tasks')[1],
  }));
  setters = result.current;
});
// Puts the real `setItem` back, or a write that one test intercepts would also be counted in the
// next.
afterEach(() => void vi.restoreAllMocks());

test('a cancelled task leaves its list under a new id and comes back with its own', () => {
  const { ok, receipt } = cancel();
  expect(ok).toBe(true);
  expect(stored('nefo-tasks')).toEqual([water]);
  expect(stored('nefo-cancelled-tasks')).toEqual([
    {
      ...call,
      id: 1002,
      previousTaskIds: [String(call.id)],
      createdAt: call.id,
      cancelledAt: now,
      lifecycleEvents: [{ id: `cancelled:1002:${now}`, type: 'cancelled', at: now }],
    },
  ]);
  // `call` has no `updatedAt`, so its deletion is stamped with `now` itself.
  expect(readTombstones()['nefo-tasks']).toEqual({ [call.id]: now });

  expect(restore(receipt)).toEqual({ ok: true });
  const [, back] = stored('nefo-tasks');
  expect(back).toMatchObject({ id: call.id, text: call.text, updatedAt: later });
  expect(back).not.toHaveProperty('cancelledAt');
  expect(back?.lifecycleEvents?.map(({ type }) => type)).toEqual(['cancelled', 'restored']);
  // A link made while the task was cancelled still leads to it, through its former id 1002.
  expect(findTaskByReference(stored('nefo-tasks'), 1002)).toEqual(back);
  expectRestored();
});

test.each<[Exclude<TaskListKey, 'nefo-cancelled-tasks'>, Partial<Task>, Partial<Task>]>([
  ['nefo-tasks', { order: 1 }, { order: 2 }],
  // The archive goes by time, whatever the places of its tasks were before.
  ['nefo-archived-tasks', { order: 2, archivedAt: later }, { order: 1, archivedAt: now }],
])('a task that is restored to %s stands where it stood before', (sourceKey, first, second) => {
  store(sourceKey, [
    { ...call, ...first },
    { ...water, ...second },
  ]);
  const { receipt } = cancel({ sourceKey });
  expect(restore(receipt)).toEqual({ ok: true });
  expect(stored(sourceKey).map(({ id }) => id)).toEqual([call.id, water.id]);
});

test('a cancelled task of the archive is restored to the archive', () => {
  store('nefo-tasks', []);
  store('nefo-archived-tasks', [call]);
  const { receipt } = cancel({ sourceKey: 'nefo-archived-tasks' });
  expect(stored('nefo-cancelled-tasks')[0]?.cancelledFrom).toBe('nefo-archived-tasks');
  expect(restore(receipt)).toEqual({ ok: true });
  expect(stored('nefo-archived-tasks')).toMatchObject([{ id: call.id }]);
});

test('a cancelled task can be restored even if another window cancelled one in the same millisecond', () => {
  const { receipt } = cancel();
  const [copy] = stored('nefo-cancelled-tasks');
  // The other window's task now holds id 1002 and the copy of `call` has moved to 2002, while the
  // receipt still says 1002. Restoring by that id alone would bring back the wrong task.
  const other = { ...water, id: copy?.id, previousTaskIds: ['2'] };
  store('nefo-cancelled-tasks', [other, { ...copy, id: 2002 }]);
  expect(restore(receipt)).toEqual({ ok: true });
  expect(stored('nefo-tasks')).toMatchObject([water, { id: call.id, text: call.text }]);
  expect(stored('nefo-cancelled-tasks')).toEqual([other]);
});

// The three writes are the mark of deletion, the copy among the cancelled tasks, and the removal
// from the source list. A failure at any of them answers `partial` with a receipt, which the
// restore below needs.
test.each([1, 2, 3])('a cancel whose write %i fails can be undone', (write) => {
  intercept(write, fail);
  const { ok, receipt } = cancel();
  expect(ok).toBe(false);
  expect(stored('nefo-tasks')).toEqual([call, water]);
  // The mark must be taken back, since the task is still in its list and the next merge would
  // remove it there.
  expect(readTombstones()['nefo-tasks']).toBeUndefined();

  expect(restore(receipt)).toEqual({ ok: true });
  expect(stored('nefo-tasks')).toEqual([call, water]);
  expect(stored('nefo-cancelled-tasks')).toEqual([]);
});

test.each([1, 2, 3, 4])('a restore whose write %i fails is finished by the next one', (write) => {
  const { receipt } = cancel();
  // Set after the cancel, so that write 1 is the first write of the restore.
  intercept(write, fail);
  const stopped = restore(receipt);
  expect(stopped).toMatchObject({ ok: false, reason: 'partial' });
  // Wherever the restore stops, at least one of the two lists still holds the task.
  expect([...stored('nefo-tasks'), ...stored('nefo-cancelled-tasks')]).toContainEqual(
    expect.objectContaining({ text: call.text }),
  );

  // Uses the receipt of the stopped restore, not the first one, because it can carry the records
  // that the next attempt is to find.
  expect(restore(stopped.receipt)).toEqual({ ok: true });
  expect(stored('nefo-tasks')).toMatchObject([water, { id: call.id }]);
  expectRestored();
});

test.each([1, 2])(
  'a task that another window edits after write %i of its cancel is not removed',
  (write) => {
    // Saving first places the edit between two steps of the cancel. The removal then finds a
    // record that differs from the one it read, and leaves it alone.
    intercept(write, (save) => {
      save();
      editElsewhere('nefo-tasks');
    });
    expect(cancel()).toMatchObject({ ok: false, reason: 'partial' });
    expect(stored('nefo-tasks')[0]?.text).toBe('Edited elsewhere');
    expect(readTombstones()['nefo-tasks']).toBeUndefined();
  },
);

test('restoring a cancelled task keeps what another window changed in it', () => {
  const { receipt } = cancel();
  const asSeen = stored('nefo-cancelled-tasks');
  editElsewhere('nefo-cancelled-tasks');
  // The list passed in is older than the stored one, so the restore is refused before the task
  // enters the active list.
  expect(restore(receipt, asSeen)).toMatchObject({ ok: false, reason: 'conflict' });
  expect(stored('nefo-tasks')).toEqual([water]);

  // This time the restore starts from the current list, and the copy changes only after its first
  // write. The restored task keeps the first edit, and the copy stays because it holds a newer
  // one.
  intercept(1, (save) => {
    save();
    editElsewhere('nefo-cancelled-tasks', 'Edited again');
  });
  expect(restore(receipt)).toMatchObject({ ok: false, reason: 'partial' });
  expect(stored('nefo-tasks')[1]?.text).toBe('Edited elsewhere');
  expect(stored('nefo-cancelled-tasks')[0]?.text).toBe('Edited again');
});

// Each of these is decided before the mark of deletion, which is the first write. The two
// conflicts differ: in one, `expectedTask` does not match `tasks`; in the other, `tasks` does not
// match what is stored. The ambiguous case holds the same id once as a number and once as text,
// which count as equal.
test.each([
  ['missing', { id: 9 }],
  ['conflict', { expectedTask: { ...call, text: 'As it was before' } }],
  ['conflict', { tasks: [{ ...call, text: 'As another window last saw it' }] }],
  ['ambiguous', { tasks: [call, { ...water, id: String(call.id) }] }],
  ['unavailable', { canWrite: () => false }],
  ['id_unavailable', { startId: Number.MAX_SAFE_INTEGER + 1 }],
  ['invalid', { sourceKey: 'nefo-cancelled-tasks' as 'nefo-tasks' }],
  ['save_failed', { readDeletedMetadata: () => null }],
])('a cancel is refused as %s and changes nothing', (reason, options) => {
  expect(cancel(options)).toEqual({ ok: false, reason });
  expect(stored('nefo-tasks')).toEqual([call, water]);
  expect(stored('nefo-cancelled-tasks')).toEqual([]);
});

test('a cancel does not overwrite damaged marks of deletion', () => {
  // Cut-off JSON cannot be read as marks, and writing new ones over it would lose whatever it
  // held.
  localStorage.setItem('nefo-deleted-ids', '{"nefo-tasks":');
  expect(cancel()).toEqual({ ok: false, reason: 'save_failed' });
  expect(localStorage.getItem('nefo-deleted-ids')).toBe('{"nefo-tasks":');
  expect(stored('nefo-tasks')).toEqual([call, water]);
});

type CancelOptions = Parameters<typeof cancelTaskWithReceipt>[0];

/**
 * `options` is spread last, so a test can replace any default, even the lists that are read from
 * storage.
 */
function cancel({ sourceKey = 'nefo-tasks', ...options }: Partial<CancelOptions> = {}) {
  const result = cancelTaskWithReceipt({
    sourceKey,
    id: String(call.id),
    tasks: stored(sourceKey),
    cancelledTasks: stored('nefo-cancelled-tasks'),
    setTasks: setters[sourceKey],
    setCancelledTasks: setters['nefo-cancelled-tasks'],
    now,
    startId: 1000,
    ...options,
  });
  // After a refusal there is no receipt, whatever this type says.
  return result as typeof result & { receipt: CancelReceipt };
}

function restore(receipt: CancelReceipt, cancelledTasks = stored('nefo-cancelled-tasks')) {
  // A receipt names its list only for an archived task.
  const sourceKey = receipt.sourceKey ?? 'nefo-tasks';
  const result = restoreCancelledTask({
    receipt,
    tasks: stored(sourceKey),
    cancelledTasks,
    setTasks: setters[sourceKey],
    setCancelledTasks: setters['nefo-cancelled-tasks'],
    now: later,
  });
  return result as typeof result & { receipt: CancelReceipt };
}

function expectRestored() {
  expect(stored('nefo-cancelled-tasks')).toEqual([]);
  // Matches loosely, because the mark set for `nefo-pasteboard` in `beforeEach` is still there.
  expect(readTombstones()).toMatchObject({ 'nefo-cancelled-tasks': { 1002: later } });
  expect(readTombstones()['nefo-tasks']).toBeUndefined();
}

function stored(key: TaskListKey): Task[] {
  return JSON.parse(localStorage.getItem(key) ?? '[]');
}

function store(key: string, value: unknown) {
  localStorage.setItem(key, JSON.stringify(value));
}

/**
 * Changes only the first record and leaves `updatedAt` as it is, so the edit can be noticed only
 * by comparing content. It calls the real `setItem`, so it is neither counted nor intercepted.
 */
function editElsewhere(key: TaskListKey, text = 'Edited elsewhere') {
  const [first, ...others] = stored(key);
  setItem.call(localStorage, key, JSON.stringify([{ ...first, text }, ...others]));
}

/**
 * Taken before any spy is set. Through the spied method, `save` would call itself without end.
 */
const { setItem } = Storage.prototype;

/** Replaces one of the next writes to page storage, counted from 1. */
function intercept(number: number, replace: (save: () => void) => void) {
  let writes = 0;
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(function (this: Storage, key, text) {
    const save = () => setItem.call(this, key, text);
    // Counts writes to every key, and failed ones too, so only one write is replaced and a later
    // attempt goes through.
    writes += 1;
    if (writes === number) replace(save);
    else save();
  });
}

function fail() {
  throw new Error('The storage is full');
}
