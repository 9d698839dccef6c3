import { isRecord } from '../../utils/isRecord';
import { perObject } from '../perObject';
import { keepIdsApart } from '../read/keepIdsApart';
import {
  aFlag,
  aNumber,
  anId,
  aShownText,
  aText,
  aTextOrNull,
  aTime,
  aTimeOrNull,
  listOf,
  orNull,
  readFields,
  shownListOf,
} from '../read/readFields';
import { readList } from '../read/readList';
import type { Task } from './task';

/** Reads the tasks of a stored list, and repairs what an import, a sync or an older version has damaged. */
export const readTasks = (stored: unknown): readonly Task[] => readList(stored, readEach());

function readEach(depth = 0) {
  const keepApart = keepIdsApart<Task>();
  return (stored: unknown): Task | undefined => {
    if (!isRecord(stored) || !Object.keys(stored).length) return;
    return keepApart(depth ? readTask(stored, depth) : readTopTask(stored));
  };
}

/** Each change of a list reads it again, with thousands of tasks that are the same as before. */
const readTopTask = perObject((stored: Record<string, unknown>) => readTask(stored, 0));

function readTask(stored: Record<string, unknown>, depth: number): Task {
  const task = readFields<Partial<Task>>(stored, FIELDS);
  const subtasks = readSteps(task.subtasks, depth);
  const { id, text = '' } = task;
  const isSound = id !== undefined && text === task.text && subtasks === task.subtasks;
  if (isSound) return task as Task;
  return { ...task, id: id ?? `unnamed-${text}`, text, subtasks } as Task;
}

function readSteps(steps: unknown, depth: number): unknown {
  // Steps that are nested more deeply are damaged data, and reading them could overflow the stack.
  if (!steps || depth === 100) return undefined;
  // An empty list is returned at once, since most of thousands of tasks have no steps.
  if (Array.isArray(steps) && !steps.length) return steps;
  return shownListOf('text', readEach(depth + 1))(steps);
}

/** Other programs may have stored `done` as a text. */
const isDone = (done: unknown) => (typeof done === 'string' ? done === 'true' : aFlag(done));

const FIELDS = {
  id: anId,
  text: aShownText,
  done: isDone,
  completedAt: aTimeOrNull,
  createdAt: aTime,
  updatedAt: aTime,
  order: aNumber(),
  orderUpdatedAt: aTime,
  partition: aTextOrNull,
  dueDate: aTextOrNull,
  colorClass: aText,
  sizeClass: aText,
  rotation: aNumber(-360, 360),
  liked: aFlag,
  archivedAt: aTimeOrNull,
  cancelledAt: aTimeOrNull,
  lifecycleEvents: listOf((event) => (isRecord(event) ? event : undefined)),
  previousTaskIds: listOf(anId),
  boardItemIds: listOf(anId),
  calendarOrder: orNull(aNumber()),
};
