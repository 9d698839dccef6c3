/*
 * Runs the task operations, moves and shortcuts in a browser against `localStorage`. `TaskList`
 * renders the hooks and publishes their results in `operations` and `moves`, which the tests call
 * directly. Lists are written with `store`, which announces nothing, so the rendered state lags
 * behind and an operation has to work from what is stored. `stored` reads the result back, while
 * shared mocks record sounds, points, keys and failures. Times are compared with `now` and ids
 * with `Date.now()`, so the clock has to stand still at that moment.
 */
import { useRef } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { fillStorage } from '../../../../../tests/page/fillStorage';
import { DEFAULT_SHORTCUTS } from '../../../records/appShortcuts';
import type { Task, TaskListKey } from '../../../records/task/task';
import { readText } from '../../../storage/storedText';
import { readTombstones, writeTombstones } from '../../../storage/tombstones';
import { useTaskList } from '../../useTaskList';
import type { TaskMoves, TaskOperations } from '../taskOperations';
import { createMoveOperations } from './createMoveOperations';
import { useTaskListShortcuts } from './useTaskListShortcuts';
import { useTaskOperations } from './useTaskOperations';

const now = '2026-09-18T08:24:00.000Z';
const playSound = vi.fn();
const addXP = vi.fn();
const onKey = vi.fn();
const onFailure = vi.fn();
let card: Awaited<ReturnType<typeof render>>;
/**
 * Replaced on each render, so a test has to read it anew to see a changed value such as
 * `copiedKey`.
 */
let operations: TaskOperations;
let moves: TaskMoves;

/**
 * An inert list plays the dashboard card that stays mounted behind a maximised module.
 */
function TaskList({ inert = false }) {
  const [tasks, setTasks] = useTaskList('nefo-tasks');
  const [archivedTasks, setArchivedTasks] = useTaskList('nefo-archived-tasks');
  const [cancelledTasks, setCancelledTasks] = useTaskList('nefo-cancelled-tasks');
  const lists = {
    tasks,
    setTasks,
    archivedTasks,
    setArchivedTasks,
    cancelledTasks,
    setCancelledTasks,
    playSound,
  };
  const shown = useTaskOperations({ ...lists, addXP, xpMultiplier: 0.6 });
  const moduleRef = useRef<HTMLDivElement>(null);
  useTaskListShortcuts({
    moduleRef,
    shortcuts: DEFAULT_SHORTCUTS,
    operations: shown,
    // The flag shows which of two mounted lists has answered a key.
    focusComposer: () => onKey('composer', inert),
    toggleSoloMode: () => onKey('solo', inert),
  });
  // An inert card must not overwrite the operations of the list that is in use.
  if (!inert) {
    operations = shown;
    moves = createMoveOperations(lists);
  }
  return (
    <div ref={moduleRef} inert={inert}>
      <input aria-label="Text" />
    </div>
  );
}

beforeEach(async () => {
  vi.clearAllMocks();
  // A reported failure arrives as this window event, which lets the tests count the messages.
  window.addEventListener('nefo-sync-toast', onFailure);
  card = await render(<TaskList />);
});
afterEach(() => {
  window.removeEventListener('nefo-sync-toast', onFailure);
  // Puts back the real storage, clipboard and dialog functions that a test has spied on.
  vi.restoreAllMocks();
});

test('a typed text becomes tasks of the page, and is kept if it holds none', () => {
  // This task occupies `Date.now()` with its id and the next number with a former id, even though
  // that one is a string. The first free id is therefore `Date.now() + 2`, and the subtask gets
  // the one after it.
  store('nefo-cancelled-tasks', [
    { id: Date.now(), text: 'Gone', previousTaskIds: [`${Date.now() + 1}`] },
  ]);
  expect(operations.addTasksFromText('Buy milk @tomorrow', 'all')).toBeInstanceOf(Function);
  const milk = stored('nefo-tasks')[0] as Task;
  expect(operations.addSubtask(milk, 'Oat or soy?')).toBe(true);
  // Dashes or a lone date leave no text for a task, so the answer is `false` and nothing is
  // stored.
  expect(operations.addTasksFromText('---', 'all')).toBe(false);
  expect(operations.addSubtask(milk, '@today')).toBe(false);
  // A failed write is answered in the same way and makes no sound, so the two clicks below belong
  // to the milk and its subtask.
  failNextWrite();
  expect(operations.addTasksFromText('Call Ada', 'all')).toBe(false);
  expect(stored('nefo-tasks')).toMatchObject([
    {
      id: Date.now() + 2,
      text: 'Buy milk',
      dueDate: '2026-09-19',
      partition: 'all',
      subtasks: [{ id: Date.now() + 3, text: 'Oat or soy?' }],
    },
  ]);
  expect(playSound.mock.calls).toEqual([['click'], ['click']]);
});

test('cleared tasks go to the archive, and a merge leaves them there', () => {
  const done = { text: 'Done', done: true };
  // A device whose clock is ahead has changed the first one. This must not delay the mark of the other.
  const [updatedAt, leftAt, enteredAt] = [0, 1, 2].map((ms) => `2026-09-18T11:24:00.00${ms}Z`);
  // Task 1 was changed at 11:24:00.000, which is later than `now`. Its mark for leaving the list
  // has to be one millisecond newer (.001), and its entry in the archive newer again (.002). Task
  // 3 has no such time and gets plain `now`.
  store('nefo-tasks', [
    { id: 1, ...done, completedAt: 'then', updatedAt },
    { id: 2, text: 'Open' },
    { id: 3, ...done },
  ]);
  // The id '3' is the same as 3, so the stale copy has to be replaced instead of standing beside
  // the cleared task.
  store('nefo-archived-tasks', [
    { id: 4, text: 'Older' },
    { id: '3', text: 'Stale' },
  ]);
  // This older deletion mark has to vanish when task 1 enters the archive, or else a merge could
  // delete the task there.
  writeTombstones({ 'nefo-archived-tasks': { 1: 'earlier' } });

  // When the write fails, all three tasks stay in the list and no sound is played.
  failNextWrite();
  operations.clearCompleted();
  expect(stored('nefo-tasks')).toHaveLength(3);
  expect(playSound).not.toHaveBeenCalled();

  operations.clearCompleted();
  expect(stored('nefo-tasks')).toEqual([{ id: 2, text: 'Open' }]);
  expect(stored('nefo-archived-tasks')).toMatchObject([
    { id: 1, archivedAt: 'then', updatedAt: enteredAt },
    { id: 3, archivedAt: now, updatedAt: now },
    { id: 4 },
  ]);
  expect(readTombstones()).toEqual({ 'nefo-tasks': { 1: leftAt, 3: now } });
  expect(playSound.mock.calls).toEqual([['save']]);
});

test('an edit keeps what another window wrote meanwhile', () => {
  const steps = [
    { id: 11, text: 'Pack' },
    { id: 12, text: 'Clean' },
  ];
  // The rendered list has not heard of this task, so the edits can find it only in the storage.
  store('nefo-tasks', [{ id: 1, text: 'Move house', subtasks: steps }]);
  expect(operations.saveSubtaskEdit(1, 11, 'Pack the books @tomorrow')).toBe(true);
  // An empty text removes a subtask but is refused for a task.
  expect(operations.saveSubtaskEdit(1, 12, ' ')).toBe(true);
  expect(operations.saveTaskEdit(1, ' ')).toBe(false);
  // A task that is gone gives `true`. In this test only a refused text and a failed write give
  // `false`.
  expect(operations.saveTaskEdit(9, 'Gone')).toBe(true);
  expect(stored('nefo-tasks')).toMatchObject([
    {
      text: 'Move house',
      updatedAt: now,
      subtasks: [{ id: 11, text: 'Pack the books', dueDate: '2026-09-19' }],
    },
  ]);
  expect(stored('nefo-tasks')[0]?.subtasks).toHaveLength(1);
  failNextWrite();
  expect(operations.saveTaskEdit(1, 'Move out')).toBe(false);
});

test('a dragged task is moved to the right place even if the list has changed since it was rendered', async () => {
  const [a, b, c] = [
    { id: 1, text: 'A' },
    { id: 2, text: 'B' },
    { id: 3, text: 'C' },
  ];
  store('nefo-tasks', [a, b, c]);
  await announce('nefo-tasks');
  // Another window puts a task in front without this one knowing. Index 0 still means A on the
  // screen, but New in the storage.
  store('nefo-tasks', [{ id: 4, text: 'New' }, a, b, c]);
  // A is dragged onto C and lands behind it. Read as stored positions, the same indexes would have
  // moved New onto B.
  moves.reorderVisibleTasks('all', 0, 2);
  expect(stored('nefo-tasks').map(({ text }) => text)).toEqual(['New', 'B', 'C', 'A']);
});

test('the undo key brings back the ten newest cancelled tasks, but not while the user is in a field', async () => {
  // Eleven tasks are one more than can be brought back.
  const tasks = Array.from({ length: 11 }, (_, id) => ({ id, text: `Task ${id}` }));
  store('nefo-tasks', tasks);
  // The returned numbers differ although the clock stands still: `Date.now()` for the first task,
  // ten more for the last.
  for (const { id } of tasks) expect(operations.cancelTaskWithUndo(id)).toBe(Date.now() + id);

  // Neither a press inside the field nor one with Shift outside of it may undo. The field loses
  // the focus in between, so that the second press tests Shift alone.
  await userEvent.click(document.querySelector('input') as Element);
  await userEvent.keyboard('{Control>}z{/Control}');
  (document.activeElement as HTMLElement).blur();
  await userEvent.keyboard('{Control>}{Shift>}z{/Shift}{/Control}');
  expect(stored('nefo-tasks')).toEqual([]);

  // Task 0 was cancelled first and has dropped out. The others return from 10 down to 1, each at
  // the end of the list.
  for (const { id } of tasks.slice(1).reverse()) {
    await pressUndo();
    expect(stored('nefo-tasks').at(-1)).toMatchObject({ id });
  }
  // With nothing left to undo, a further press changes nothing and reports no failure.
  await pressUndo();
  expect(stored('nefo-cancelled-tasks')).toMatchObject([{ text: 'Task 0' }]);
  expect(onFailure).not.toHaveBeenCalled();
});

test('a cancel that can no longer be undone does not block the undo of earlier ones', async () => {
  store('nefo-tasks', [
    { id: 1, text: 'A' },
    { id: 2, text: 'B' },
    { id: 3, text: 'C' },
  ]);
  for (const id of [1, 2, 3]) operations.cancelTaskWithUndo(id);
  // The first press fails to bring back task 3. The deletion has to stay undoable, so that the
  // second press succeeds.
  failNextWrite();
  await pressUndo();
  await pressUndo();
  expect(stored('nefo-tasks')).toMatchObject([{ id: 3 }]);

  // B disappears from the cancelled tasks as if another window had removed it. The next press has
  // to pass over it silently and bring back A.
  store(
    'nefo-cancelled-tasks',
    stored('nefo-cancelled-tasks').filter(({ text }) => text !== 'B'),
  );
  // Forgets the message of the failed write above, so that the last check sees only this press.
  onFailure.mockClear();
  await pressUndo();
  expect(stored('nefo-tasks')).toMatchObject([{ id: 3 }, { id: 1 }]);
  expect(onFailure).not.toHaveBeenCalled();
});

test.each<[string, (task: Task) => unknown]>([
  ['restored', (task) => operations.restoreCancelledAsNew(task, 'all')],
  ['deleted for good', ({ id }) => operations.deletePermanently(id)],
])(
  'after a cancelled task was %s, the undo key brings back the one that was cancelled before it',
  async (_end, leave) => {
    store('nefo-tasks', [
      { id: 1, text: 'A' },
      { id: 2, text: 'B' },
    ]);
    for (const id of [1, 2]) operations.cancelTaskWithUndo(id);
    // The first entry is B, the task cancelled last. Once it has left the list by another way, its
    // undo must be gone too, and the second press below must find nothing to do.
    leave(stored('nefo-cancelled-tasks')[0] as Task);
    await pressUndo();
    expect(stored('nefo-tasks').at(-1)).toMatchObject({ id: 1 });
    await pressUndo();
    expect(onFailure).not.toHaveBeenCalled();
  },
);

test('while a module is maximised, its card on the dashboard ignores all keys', async () => {
  // Both lists are mounted now, as they are while a module is maximised.
  await card.rerender(<TaskList inert />);
  await render(<TaskList />);
  // The two letters are the default shortcuts. Each may be answered once, and only by the list
  // that is not inert.
  await userEvent.keyboard('bp');
  expect(onKey.mock.calls).toEqual([
    ['composer', false],
    ['solo', false],
  ]);
});

test('a cancel can be undone after the module was maximised or made small again', async () => {
  store('nefo-tasks', [
    { id: 1, text: 'A' },
    { id: 2, text: 'B' },
  ]);
  operations.cancelTaskWithUndo(1);
  // The new list is a separate mount, so the deletion has to be remembered outside of the
  // component.
  await card.rerender(<TaskList inert />);
  const large = await render(<TaskList />);
  await pressUndo();
  // The returned task goes to the end, which is why 2 comes first.
  expect(stored('nefo-tasks')).toMatchObject([{ id: 2 }, { id: 1 }]);

  // The same in the other direction: cancelled in the large module, undone in the card after the
  // large one is gone.
  operations.cancelTaskWithUndo(2);
  await large.unmount();
  await card.rerender(<TaskList />);
  await pressUndo();
  expect(stored('nefo-tasks')).toMatchObject([{ id: 1 }, { id: 2 }]);
});

// Each row holds the rule, what is special about the cancelled task, the list that it has to
// return to and what it looks like there.
test.each<[string, Partial<Task>, TaskListKey, Partial<Task>]>([
  [
    'a cancelled task comes back open and on its page',
    { partition: 'brain-dump-secondary' },
    'nefo-tasks',
    { done: false, completedAt: null, partition: 'brain-dump-secondary', order: 8 },
  ],
  [
    'a task that was finished before comes back to the archive',
    { cancelledFrom: 'nefo-archived-tasks' },
    'nefo-archived-tasks',
    { done: true, completedAt: 'then', partition: 'brain-dump-primary', order: 0 },
  ],
])('%s', (_rule, more, key, expected) => {
  // The highest order in the active list is 7, so a task restored to it gets 8. The archive is
  // empty and starts at 0.
  store('nefo-tasks', [{ id: 1, text: 'Other', order: 7 }]);
  const task = { id: 5, text: 'Call', done: true, completedAt: 'then', cancelledAt: now, ...more };
  store('nefo-cancelled-tasks', [task]);
  const returned = operations.restoreCancelledAsNew(task, 'all');
  const page = expected.partition;
  expect(returned).toEqual({
    id: Date.now(),
    list: key === 'nefo-tasks' ? 'active' : 'archive',
    page,
  });
  const restored = stored(key).at(-1);
  expect(restored).toMatchObject({ ...expected, id: Date.now(), previousTaskIds: ['5'] });
  // The task was stored without any events, yet its cancellation has to appear before the
  // restoration.
  expect(restored?.lifecycleEvents?.map(({ type }) => type)).toEqual(['cancelled', 'restored']);
  expect(restored).not.toHaveProperty('cancelledAt');
  expect(stored('nefo-cancelled-tasks')).toEqual([]);
  expect(readTombstones()).toEqual({ 'nefo-cancelled-tasks': { 5: now } });
  // The task has left the cancelled list, so restoring the same object again gives `null` and no
  // second copy.
  expect(operations.restoreCancelledAsNew(task, 'all')).toBeNull();
});

test('a finished task that is done again becomes a new task without its ids and its history', () => {
  // The step has a due date and a former id of its own, because the copy has to drop them at every
  // level.
  const step = { id: 6, text: 'Water', done: true, dueDate: now, previousTaskIds: ['3'] };
  const pills: Task = {
    id: 5,
    text: '吃药',
    done: true,
    liked: true,
    archivedAt: now,
    subtasks: [step],
  };
  store('nefo-archived-tasks', [pills]);
  expect(operations.reuseArchivedTask(pills, 'brain-dump-secondary')).toMatchObject({
    list: 'active',
  });
  // `copyAsOpen` sets the dropped fields to `undefined`, and JSON leaves those out, so the stored
  // copy can be compared as a whole.
  const [copy] = stored('nefo-tasks');
  const open = { done: false, completedAt: null, dueDate: null, createdAt: now, updatedAt: now };
  expect(copy).toEqual({
    ...open,
    id: Date.now(),
    text: '吃药',
    partition: 'brain-dump-secondary',
    order: 0,
    subtasks: [{ ...open, id: Date.now() + 1, text: 'Water' }],
  });
  // The finished original stays in the archive unchanged.
  expect(stored('nefo-archived-tasks')).toEqual([pills]);

  // The copied step has an id of its own and can be moved out of its parent like any other.
  const [water] = copy?.subtasks ?? [];
  if (copy && water) moves.promoteSubtask(copy, water, null);
  expect(stored('nefo-tasks')).toMatchObject([{ subtasks: [] }, { text: 'Water' }]);
});

test.each(['active', 'archive'] as const)(
  'a task of the %s list can be deleted for good when the storage is too full to keep it',
  (from) => {
    vi.spyOn(console, 'error').mockReturnValue();
    const key = from === 'active' ? 'nefo-tasks' : 'nefo-archived-tasks';
    const task = { id: 1, text: 'Rest', createdAt: now, updatedAt: now, done: false };
    store(key, [task, { ...task, id: 2 }]);
    fillStorage();
    // The first question is declined and later ones are accepted.
    const confirm = vi.spyOn(window, 'confirm').mockReturnValueOnce(false).mockReturnValue(true);
    // Declined, so both tasks stay and the full storage is reported.
    operations.cancelTaskWithUndo(1, from);
    expect(stored(key)).toHaveLength(2);
    expect(onFailure.mock.lastCall?.[0].detail).toMatchObject({ isFull: true });
    // Accepted, so the task is gone for good. It must not be offered for undo, and no second
    // failure is reported.
    operations.cancelTaskWithUndo(1, from);
    expect(stored(key)).toEqual([{ ...task, id: 2 }]);
    expect(operations.undoableDeletions.current).toEqual([]);
    expect(confirm).toHaveBeenCalledTimes(2);
    expect(onFailure).toHaveBeenCalledOnce();
  },
);

test.each<[string, TaskListKey, (task: Task, other: Task) => void]>([
  ['deleted', 'nefo-tasks', ({ id }) => operations.cancelTaskWithUndo(id)],
  ['cleared', 'nefo-tasks', () => operations.clearCompleted()],
  ['made a step', 'nefo-tasks', (task, other) => moves.demoteTask(task, other, null)],
  ['restored', 'nefo-cancelled-tasks', (task) => operations.restoreCancelledAsNew(task, 'all')],
])('a task is %s completely or not at all, however little room is left', (_how, from, move) => {
  vi.spyOn(console, 'error').mockReturnValue();
  // Declining keeps the task from being deleted for good, which would also change the lists.
  vi.spyOn(window, 'confirm').mockReturnValue(false);
  const task = { id: 1, text: 'Rest', createdAt: now, updatedAt: now, done: true };
  const other = { ...task, id: 2, text: 'Tea', done: false };
  store('nefo-tasks', [other]);
  store(from, from === 'nefo-tasks' ? [task, other] : [task]);
  const lists = ['nefo-tasks', 'nefo-archived-tasks', 'nefo-cancelled-tasks'];
  const read = () => lists.map((key) => readText(key)).join();
  const before = read();
  // Reserves 1000 characters before the rest of the storage is filled, so that the loop can hand
  // them back bit by bit.
  localStorage.setItem('room', 'x'.repeat(1000));
  fillStorage();
  // Each round frees 20 more characters and tries again until the lists change. The first change
  // therefore happens with hardly more room than it needs, where a half-written move would show.
  for (let used = 1000; used >= 0 && read() === before; used -= 20) {
    localStorage.setItem('room', 'x'.repeat(used));
    move(task, other);
  }
  // Across the three lists the task has to exist exactly once: two matches would be a copy left
  // behind, none a loss.
  expect(read().match(/"Rest"/g)).toHaveLength(1);
  expect(readTombstones()[from]).toHaveProperty('1');
});

test('archived tasks can be edited, ticked, liked and deleted for good', () => {
  store('nefo-archived-tasks', [{ id: 1, text: 'Rest', subtasks: [{ id: 2, text: 'Tea' }] }]);
  store('nefo-cancelled-tasks', [{ id: 3, text: 'Call Ada', subtasks: [{ id: 4, text: 'Ask' }] }]);
  // The last argument chooses the list: `true` for the cancelled tasks, `false` for the archive.
  operations.saveArchivedTaskEdit(3, 'Call Ada @today', true);
  operations.saveArchivedSubtaskEdit(1, 2, 'Green tea', false);
  operations.toggleArchivedSubtask(3, 4);
  // The second call takes the like back, which leaves `liked` at `false`.
  operations.toggleFavorite(1);
  operations.toggleFavorite(1);
  expect(stored('nefo-archived-tasks')).toMatchObject([
    { liked: false, subtasks: [{ text: 'Green tea' }] },
  ]);
  expect(stored('nefo-cancelled-tasks')).toMatchObject([
    { dueDate: '2026-09-18', subtasks: [{ done: true }] },
  ]);
  // The points given are taken away again, so repeated use gains nothing.
  expect(addXP.mock.calls).toEqual([[3], [-3]]);

  operations.deletePermanently(3);
  expect(stored('nefo-cancelled-tasks')).toEqual([]);
  expect(readTombstones()).toEqual({ 'nefo-cancelled-tasks': { 3: now } });
  expect(playSound.mock.calls.flat()).toEqual(['click', 'click', 'click', 'click', 'deduct']);
});

test('a copied task is marked only after the clipboard has its text', async () => {
  const write = vi.spyOn(navigator.clipboard, 'writeText').mockRejectedValueOnce(new Error('No'));
  operations.copyTasks([{ id: 1, text: 'Rest' }], '1');
  // `copyTasks` is not awaited here, so its sound has to be polled for.
  await expect.poll(() => playSound.mock.calls).toEqual([['error']]);
  expect(operations.copiedKey).toBeNull();

  write.mockResolvedValueOnce();
  operations.copyTasks([{ id: 1, text: 'Rest' }], '1');
  // The callback reads `operations` at each try, because the mark appears only with a new render.
  await expect.poll(() => operations.copiedKey).toBe('1');
  // The box is ticked although `done` is not set, since the task was not cancelled.
  expect(write).toHaveBeenLastCalledWith('- [x] Rest');
});

/** Waits first, because undo ignores a press that follows the last one too closely. */
async function pressUndo() {
  await new Promise((resolve) => setTimeout(resolve, 110));
  await userEvent.keyboard('{Control>}z{/Control}');
}

function failNextWrite() {
  // Only the next write throws and later ones work again, so the operation under test has to be
  // the next to write.
  vi.spyOn(Storage.prototype, 'setItem').mockImplementationOnce(() => {
    throw new Error('The storage is full');
  });
}

function stored(key: TaskListKey): Task[] {
  // A list that was never stored reads as empty.
  return JSON.parse(localStorage.getItem(key) ?? '[]');
}

/** Stores a list without announcing it, as another window does shortly before this one hears of it. */
function store(key: TaskListKey, tasks: readonly Task[]) {
  localStorage.setItem(key, JSON.stringify(tasks));
}

async function announce(key: TaskListKey) {
  // Browsers send this event only to the other windows, so the test has to send it to its own. The
  // frame gives the list time to render.
  window.dispatchEvent(new StorageEvent('storage', { key, storageArea: localStorage }));
  await new Promise(requestAnimationFrame);
}
