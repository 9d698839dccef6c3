import { isRecord } from '../../utils/isRecord';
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
} from '../read/readFields';
import { readList } from '../read/readList';
import type { Task } from './task';

/** Reads the tasks of a stored list, and repairs what an import, a sync or an older version has damaged. */
export const readTasks = (stored: unknown): readonly Task[] => readList(stored, readEach());

function readEach(depth = 0) {
  const keepApart = keepIdsApart<Task>();
  return (stored: unknown): Task | undefined => {
    const task = readTask(stored, depth);
    return task && keepApart(task);
  };
}

function readTask(stored: unknown, depth: number): Task | undefined {
  if (!isRecord(stored) || !Object.keys(stored).length) return;
  const task = readFields<Partial<Task>>(stored, FIELDS);
  const subtasks = readSteps(task.subtasks, depth);
  const { id, text = '' } = task;
  const isSound = id !== undefined && text === task.text && subtasks === task.subtasks;
  if (isSound) return task as Task;
  return { ...task, id: id ?? `unnamed-${text}`, text, subtasks } as Task;
}

function readSteps(steps: unknown, depth: number): unknown {
  // Steps that are nested more deeply are damaged data, and reading them could overflow the stack.
  if (!Array.isArray(steps) || depth === 100) return undefined;
  // An empty list is returned at once, since most of thousands of tasks have no steps.
  return steps.length ? listOf(readEach(depth + 1))(steps) : steps;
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
