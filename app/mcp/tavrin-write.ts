import type { BoardItem } from '../src/records/card/boardItem';
import { createTextCard } from '../src/records/card/createTextCard';
import { keepUnreadable, toStoredEntries } from '../src/records/read/readList';
import { parseBrainDumpText, parseTaskLine } from '../src/records/task/captureParser';
import { createTaskRecord } from '../src/records/task/createTaskRecord';
import { readTasks } from '../src/records/task/readTask';
import type { Task, TaskId, TaskPartition } from '../src/records/task/task';
import { freeTaskIds, getFormerIds } from '../src/records/task/taskIds';
import { nextOrder, topOrder } from '../src/records/task/taskTree';
import { stampBoardItem } from '../src/utils/boardSync';
import { createUuid } from '../src/utils/createUuid';
import { stampAfter } from '../src/utils/stampAfter';
import { idEquals } from '../src/utils/taskIdentity';
import type { LineParser } from '../supabase/functions/_shared/brainDumpInput';
import {
  type NewSubtask,
  readNewCard,
  readNewTask,
  readTaskChange,
  type SubtaskChange,
  type TaskFields,
} from './read-wishes';

/**
 * How programs outside the pages change the user's lists. These functions leave the given lists
 * unchanged, since their caller compares them with what is stored at the time of writing. A change
 * that is refused throws its code.
 */
export type WriteModule = {
  applyCreateTask: typeof applyCreateTask;
  applyCreateTasks: typeof applyCreateTasks;
  applyUpdateTask: typeof applyUpdateTask;
  applyArchiveTask: typeof applyArchiveTask;
  applyCreateBoardItem: typeof applyCreateBoardItem;
};

/** When records were deleted, by the storage key of their list and by their id. */
type DeletedIds = Readonly<Record<string, Readonly<Record<string, string>>>>;

const MAX_IMPORTED_TASKS = 50;

/**
 * Puts one task on top of the list, or all tasks of an outline if the body has `input`, and answers
 * the first of them. If an outline is sent again and one of its tasks is still there, nothing
 * changes, since all of them were stored in one write.
 */
export function applyCreateTask(
  tasks: readonly Task[],
  body: unknown,
  at = Date.now(),
  newId = createIds(tasks, at),
  parseLine: LineParser = parseTaskLine,
) {
  const entries = readEntries(body, parseLine);
  const ids = entries.flatMap(({ id }) => id ?? []);
  const known = tasks.find((task) => ids.includes(task?.id));
  if (known) return { tasks, task: known };
  const added = createTasks(tasks, entries, at, newId);
  return { tasks: [...added, ...tasks], task: added[0] as Task };
}

/** Adds the tasks of several bodies, without looking for tasks that have their ids already. */
export function applyCreateTasks(tasks: readonly Task[], bodies: readonly unknown[]) {
  const at = Date.now();
  const entries = bodies.flatMap((body) => readEntries(body));
  return { tasks: [...createTasks(tasks, entries, at, createIds(tasks, at)), ...tasks] };
}

/**
 * Changes a task. Its steps are found by their ids: steps that are not named stay as they are, and
 * those without an id are new.
 */
export function applyUpdateTask(
  tasks: readonly Task[],
  id: TaskId,
  body: unknown,
  at = Date.now(),
  newId = createIds(tasks, at),
) {
  const { expectedUpdatedAt, subtasks, ...fields } = readTaskChange(body);
  const known = readTasks(tasks);
  const task = findTask(known, id);
  if (expectedUpdatedAt !== undefined && expectedUpdatedAt !== (task.updatedAt ?? null)) {
    throw new Error('version_conflict');
  }
  const now = new Date(at).toISOString();
  const changed = changeTask(task, fields, now);
  for (const change of subtasks ?? []) {
    changed.subtasks = changeSubtasks(changed.subtasks ?? [], change, now, newId);
  }
  const next = known.map((other) => (other === task ? changed : other));
  return { tasks: toStored(known, next), task: changed };
}

/**
 * Moves a finished task to the archive, and throws for any other. The mark of its deletion keeps a
 * merge from bringing the task back to the list.
 */
export function applyArchiveTask(
  tasks: readonly Task[],
  archivedTasks: readonly Task[],
  deletedIds: DeletedIds,
  id: TaskId,
  at = Date.now(),
) {
  const known = readTasks(tasks);
  const task = findTask(known, id);
  if (task.done !== true) throw new Error('task_not_complete');
  const now = new Date(at).toISOString();
  const { 'nefo-archived-tasks': deletedArchived = {}, ...deletedElsewhere } = deletedIds;
  const { [task.id]: deletedAt, ...stillDeleted } = deletedArchived;
  const updatedAt = stampAfter(deletedAt, stampAfter(task.updatedAt, now));
  const archived: Task = {
    ...task,
    completedAt: task.completedAt ?? now,
    archivedAt: now,
    updatedAt,
  };
  return {
    tasks: toStored(
      known,
      known.filter((other) => other !== task),
    ),
    archivedTasks: [archived, ...archivedTasks.filter((other) => !idEquals(other?.id, task.id))],
    deletedIds: {
      ...deletedElsewhere,
      ...(Object.keys(stillDeleted).length && { 'nefo-archived-tasks': stillDeleted }),
      'nefo-tasks': { ...deletedIds['nefo-tasks'], [task.id]: updatedAt },
    },
    task: archived,
  };
}

export function applyCreateBoardItem(items: readonly BoardItem[], body: unknown, at = Date.now()) {
  const { id = createUuid(), content, tab, thought } = readNewCard(body);
  const now = new Date(at).toISOString();
  const card = createTextCard(content, { id, now, partition: tab });
  if (!card) throw new Error('invalid_content');
  const thoughts = thought && [
    { id: createUuid(), content: thought, createdAt: now, updatedAt: now },
  ];
  const item = stampBoardItem<BoardItem>(
    undefined,
    // `createTextCard` tidies up lists, but a card from outside keeps its text as it was sent.
    { ...card, content: content.trim(), ...(thoughts && { thoughts }) },
    at,
    // The board may remember that a card with this id was deleted, and would drop the new one.
    { restore: true },
  );
  return { items: [item, ...items], item };
}

type NewEntry = NewSubtask & {
  id?: TaskId;
  partition?: TaskPartition;
  subtasks?: readonly NewSubtask[];
};

function readEntries(body: unknown, parseLine?: LineParser): NewEntry[] {
  const wish = readNewTask(body);
  const { id, partition } = wish;
  const entries = 'input' in wish ? readOutline(wish, parseLine) : [wish];
  if (!entries.length) throw new Error('invalid_input');
  if (entries.length > MAX_IMPORTED_TASKS) throw new Error('too_many_tasks');
  return entries.map((entry, index) => ({
    ...entry,
    id: id !== undefined && index ? `${id}-${index}` : id,
    partition,
  }));
}

function createTasks(
  tasks: readonly Task[],
  entries: readonly NewEntry[],
  at: number,
  newId: () => TaskId,
): Task[] {
  const now = new Date(at).toISOString();
  const top = topOrder(readTasks(tasks), entries.length);
  return entries.map(({ id = newId(), partition, subtasks = [], ...entry }, index) =>
    createTaskRecord(
      entry.text,
      {
        ...createFields(entry, now),
        id,
        order: top + index,
        ...(partition && { partition }),
        subtasks: subtasks.map((subtask, order) => createSubtask(subtask, newId(), order, now)),
      },
      now,
    ),
  );
}

function findTask(tasks: readonly Task[], id: TaskId): Task {
  const task = tasks.find((task) => idEquals(task.id, id));
  if (!task) throw new Error('task_not_found');
  return task;
}

/** Entries that were repaired or left out when the list was read are stored as they were. */
const toStored = (known: readonly Task[], next: readonly Task[]) =>
  toStoredEntries(keepUnreadable(known, next)) as readonly Task[];

function readOutline(
  { input, subtaskInput = '' }: { input: string; subtaskInput?: string },
  parseLine?: LineParser,
) {
  const steps = subtaskInput.replace(/^(?=.*\S)/gm, '  ');
  return parseBrainDumpText(`${input}\n${steps}`, parseLine);
}

function changeSubtasks(
  subtasks: readonly Task[],
  { id, deleted, ...fields }: SubtaskChange,
  now: string,
  newId: () => TaskId,
): readonly Task[] {
  if (id === undefined) {
    return [...subtasks, createSubtask(fields as NewSubtask, newId(), nextOrder(subtasks), now)];
  }
  const subtask = subtasks.find((subtask) => idEquals(subtask?.id, id));
  if (!subtask) throw new Error('subtask_not_found');
  const place = subtasks.indexOf(subtask);
  return deleted
    ? subtasks.toSpliced(place, 1)
    : subtasks.with(place, changeTask(subtask, fields, now));
}

function createSubtask(fields: NewSubtask, id: TaskId, order: number, now: string): Task {
  return { id, ...createFields(fields, now), order };
}

const createFields = ({ text, dueDate = null, done = false }: NewSubtask, now: string) => ({
  text: text.trim(),
  dueDate,
  done,
  completedAt: done ? now : null,
  createdAt: now,
  updatedAt: now,
});

function changeTask(task: Task, fields: Partial<TaskFields>, now: string): Task {
  const { text = task.text, done = task.done } = fields;
  return {
    ...task,
    ...fields,
    text: text.trim(),
    ...(done !== task.done && { completedAt: done ? now : null }),
    updatedAt: stampAfter(task.updatedAt, now),
  };
}

/** Answers a function that gives a new id at each call, one that no task of the list has. */
function createIds(stored: readonly Task[], at: number): () => TaskId {
  const tasks = readTasks(stored);
  const ids = freeTaskIds([tasks], getFormerIds(tasks), at);
  return () => ids.next().value ?? createUuid();
}
