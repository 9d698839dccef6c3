/*
 * Covers the rules for changing tasks in the calendar: the due date after a drop, the reading of
 * an edited text, a new order of items, and undo. The functions under test return updates instead
 * of changing tasks, so the tests merge `next` into the matching task themselves before they
 * compare. Undo is mostly tried on records that have changed again in the meantime, because it may
 * take back only its own change. The fixed UTC times in the drop cases hold only where local time
 * is two hours ahead of UTC in May.
 */
import { expect, test } from 'vitest';
import type { Task, TaskId } from '../../../records/task/task';
import { createSchedulePayload } from '../../../records/task/taskDragPayload';
import { type CalendarItem, indexCalendarDays, listDayItems } from '../calendarItems';
import {
  getDroppedDueDate,
  readEdit,
  reorderItems,
  type TaskUpdate,
  undoUpdate,
  updateSubtask,
  updateTask,
} from './calendarChanges';

/**
 * Passed in as the time of the change, so that `updatedAt` can be compared exactly.
 */
const NOW = '2026-09-18T08:24:00.000Z';
const HALF_PAST_TWO = '2026-05-03T12:30:15.000Z';

test.each([
  ['a task of a whole day stays one', '2026-05-03', undefined, '2026-05-07'],
  [
    'a task keeps its time of day on another day',
    HALF_PAST_TWO,
    undefined,
    '2026-05-07T12:30:15.000Z',
  ],
  ['in the row of whole days, a task loses its time', HALF_PAST_TWO, null, '2026-05-07'],
  ['in the timetable, a task gets a time', '2026-05-03', 9 * 60 + 15, '2026-05-07T07:15:00.000Z'],
  ['midnight counts as a time', undefined, 0, '2026-05-06T22:00:00.000Z'],
])('%s', (_rule, dueDate, minute, expected) => {
  // The minute has three meanings: undefined keeps the time of day, null removes it, and a number
  // counts from local midnight. So 9 * 60 + 15 = 555 is 09:15 local time, or 07:15 in UTC, and 0
  // must not be taken for a missing value.
  expect(getDroppedDueDate(dueDate, new Date(2026, 4, 7), minute)).toBe(expected);
});

test.each([
  [
    'a new date alone changes only the date',
    '@2026.9.20',
    true,
    { text: 'Call', dueDate: '2026-09-20' },
  ],
  ['a task keeps its date when the text has none', 'Call', true, null],
  [
    'a task keeps its day when the text has only a time',
    'Call @8:05',
    true,
    { text: 'Call', dueDate: new Date(2026, 8, 18, 8, 5).toISOString() },
  ],
  [
    'a day in front of the date moves the task',
    '@9/20 Call @2026.9.18',
    true,
    { text: 'Call', dueDate: expect.stringMatching(/-09-20$/) },
  ],
  ['a step loses its date when the text has none', 'Call', false, { text: 'Call', dueDate: null }],
  [
    'words right behind the date belong to the text',
    'Call @2026.9.18小王',
    false,
    { text: 'Call小王', dueDate: '2026-09-18' },
  ],
  ['an untouched text changes nothing', 'Call @2026.9.18', false, null],
])('%s', (_rule, edited, keepsDate, expected) => {
  // The task is always "Call", due on 2026-09-18, and null means that nothing is to be stored.
  // `keepsDate` decides about a text without a date: true leaves the due date alone, false clears
  // it.
  expect(readEdit({ id: 1, text: 'Call', dueDate: '2026-09-18' }, edited, keepsDate)).toEqual(
    expected,
  );
});

const day = '2026-09-18';
const step = (id: TaskId, fields: Partial<Task> = {}) => ({ id, text: `${id}`, ...fields });
/**
 * In calendar order these are A, B, b1, C. The step b2 has no due date, so it is on no day and is
 * missing from the expected orders.
 */
const TASKS: Task[] = [
  step('A', { dueDate: day }),
  step('B', { dueDate: day, subtasks: [step('b1', { dueDate: day }), step('b2')] }),
  step('C', { dueDate: day }),
];

test.each<[string, [dragged: string, target: string, isAfter: boolean], string]>([
  ['before the first', ['C', 'A', false], 'C A B b1'],
  ['after the last', ['A', 'C', true], 'B b1 C A'],
  ['a step among tasks', ['b1', 'A', false], 'b1 A B C'],
  ['where it is already', ['A', 'B', false], 'A B b1 C'],
])(
  'an item is put %s, and one undo restores the whole order',
  (_place, [from, to, isAfter], expected) => {
    const items = listOf(TASKS);
    const find = (id: string) => items.find((item) => item.id === id) as CalendarItem;
    // A task has no `parentId`, so it falls back to its own id and the payload gets no
    // `subtaskId`. For b1 the payload names B as the task and b1 as the step.
    const { id, parentId = id } = find(from);
    const dragged = createSchedulePayload({
      taskId: parentId,
      subtaskId: parentId === id ? null : id,
    });
    const updates = reorderItems(items, dragged, find(to), isAfter, findIn(TASKS), NOW);
    // Updates belong to whole tasks, so a moved step arrives inside the `subtasks` of its parent.
    // Tasks without an update stay as they are.
    const moved = TASKS.map((task) => ({
      ...task,
      ...updates.find(({ id }) => id === task.id)?.next,
    }));
    expect(textOf(moved)).toBe(expected);

    // Each task is undone on its own, with the update that has its id.
    const restored = moved.map((task) =>
      undo(
        task,
        updates.find(({ id }) => id === task.id),
      ),
    );
    expect(textOf(restored)).toBe('A B b1 C');
  },
);

const [one, two, three] = [step(1), step(2), step(3)];
const PARENT = step('P', { subtasks: [one, two, three] });
/**
 * Stands for a step that arrives after the change, which undo must neither drop nor move from the
 * end.
 */
const ADDED = step(9, { text: 'added since' });

test.each<[string, TaskUpdate, (changed: readonly Task[]) => readonly Task[], Task[]]>([
  [
    'a tick, while a step was added and the ticked one renamed',
    updateSubtask(PARENT, 2, NOW, () => ({ done: true })),
    (steps) => [...steps.map((it) => (it.id === 2 ? { ...it, text: 'renamed' } : it)), ADDED],
    [one, step(2, { text: 'renamed', updatedAt: NOW }), three, ADDED],
  ],
  [
    'a removal',
    updateTask(PARENT, { subtasks: [one, three] }),
    (steps) => [...steps, ADDED],
    [one, step(2, { updatedAt: NOW }), three, ADDED],
  ],
  [
    'an addition, while another step was ticked',
    updateTask(PARENT, { subtasks: [one, two, three, step(4)] }),
    (steps) => steps.map((it) => (it.id === 1 ? { ...it, done: true } : it)),
    [step(1, { done: true }), two, three],
  ],
  [
    'a new order, while a step was deleted',
    updateTask(PARENT, { subtasks: [three, one, two] }),
    (steps) => [...steps.filter(({ id }) => id !== 1), ADDED],
    [two, three, ADDED],
  ],
])('undo takes back %s', (_change, update, changeElsewhere, expected) => {
  // The change is applied first and the one from elsewhere on top of it, so undo meets a list that
  // is neither its `previous` nor its `next`.
  const subtasks = changeElsewhere(update.next.subtasks ?? []);
  // Only the change itself is reverted. After the new order 3, 1, 2 and the deletion of 1, undo
  // yields 2, 3 and the added step; it does not bring 1 back.
  expect(undo({ ...PARENT, subtasks }, update).subtasks).toEqual(expected);
});

test('redo brings back the first step of a task', () => {
  const task = step(1);
  const { id, previous, next } = updateTask(task, { subtasks: [two] });
  const undone = undo({ ...task, ...next }, { id, previous, next });
  // Redo is an undo with `previous` and `next` swapped. The task had no `subtasks` at first, so
  // this also covers going from no list to a list.
  const redone = undo(undone, { id, previous: next, next: previous });
  expect(redone.subtasks).toEqual([{ ...two, updatedAt: NOW }]);
});

test('undo keeps a text that was changed again since', () => {
  const update = updateTask(step(1, { text: 'old' }), { text: 'new', dueDate: day });
  // The text is no longer the "new" that the update wrote, so it stays. The due date is still the
  // written one, so it is taken back.
  expect(undo(step(1, { text: 'newest', dueDate: day }), update)).toEqual(
    step(1, { text: 'newest', updatedAt: NOW }),
  );
});

test.each<[string, (task: Task) => Task[]]>([
  ['the step of another task', (task) => [step('P', { subtasks: [one, task] })]],
  ['a task of its own', (task) => [task]],
])('undo finds a record that has become %s', (_place, place) => {
  const wasTask = updateTask(two, { done: true });
  const wasStep = updateSubtask(step('Q', { subtasks: [one, two] }), 2, NOW, () => ({
    done: true,
  }));
  // Both updates concern record 2, once as a task and once as a step of Q. Q is not in the list,
  // so the record has to be found by its own id wherever it is now.
  for (const update of [wasTask, wasStep]) {
    const undone = { id: 2, text: '2', updatedAt: NOW };
    expect(undoAll(place({ ...two, done: true }), update)).toEqual(place(undone));
  }
});

function undo(task: Task, update: TaskUpdate | undefined): Task {
  // Without an update for the task, the task itself is returned.
  return (update && undoAll([task], update)[0]) ?? task;
}

/** Applies the undo of an update to a list. */
function undoAll(tasks: readonly Task[], update: TaskUpdate): Task[] {
  // The undo is again a list of updates by task id, merged like any other change.
  const undos = undoUpdate(tasks, update, NOW);
  return tasks.map((task) => ({ ...task, ...undos.find(({ id }) => id === task.id)?.next }));
}

function listOf(tasks: readonly Task[]): CalendarItem[] {
  // Goes through the real index and sorting, so the tests compare the order that a day shows
  // rather than stored order numbers.
  return listDayItems(indexCalendarDays(tasks, []).get(day));
}

function textOf(tasks: readonly Task[]): string {
  return listOf(tasks)
    .map(({ id }) => id)
    .join(' ');
}

function findIn(tasks: readonly Task[]) {
  // Looks only at the tasks themselves, not at their steps.
  return (id: TaskId) => tasks.find((task) => task.id === id);
}
