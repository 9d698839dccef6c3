import { findTaskByReference, idEquals } from '../../utils/taskIdentity';
import { skipEdits } from '../editTimes';
import type { Task, TaskId } from './task';

/**
 * Changes the record that a path of ids leads to, and sets the time of every record on the way. If
 * the record is gone, the very same list is returned.
 */
export function changeAtPath(
  tasks: readonly Task[],
  [id, ...rest]: readonly TaskId[],
  now: string,
  change: (task: Task) => Task,
): readonly Task[] {
  const index = tasks.findIndex((task) => idEquals(task.id, id));
  const task = tasks[index];
  if (!task) return tasks;
  if (!rest.length) return tasks.with(index, { ...change(task), updatedAt: now });
  const { subtasks = [] } = task;
  const changed = changeAtPath(subtasks, rest, now, change);
  return changed === subtasks
    ? tasks
    : tasks.with(index, { ...task, subtasks: changed, updatedAt: now });
}

/**
 * The path with the present ids of its records, which it may name by former ones. Null if a record
 * is gone.
 */
export function followPath(tasks: readonly Task[], path: readonly TaskId[]): TaskId[] | null {
  const [id, ...rest] = path;
  if (id === undefined) return [];
  const task = findTaskByReference(tasks, id);
  const below = task && followPath(task.subtasks ?? [], rest);
  return below ? [task.id, ...below] : null;
}

/** Finds the path to a record by its id alone, wherever it has been moved. */
export function findPath(tasks: readonly Task[], id: TaskId | undefined): TaskId[] | null {
  for (const task of tasks) {
    const below = idEquals(task.id, id) ? [] : findPath(task.subtasks ?? [], id);
    if (below) return [task.id, ...below];
  }
  return null;
}

export function toggleTaskDone(task: Task, now: string): Task {
  const done = task.done !== true;
  return { ...task, done, updatedAt: now, completedAt: done ? now : null };
}

export function removeSubtask(task: Task, subtaskId: TaskId, now: string): Task {
  const subtasks = task.subtasks?.filter(({ id }) => !idEquals(id, subtaskId));
  return { ...task, subtasks, updatedAt: now };
}

/**
 * Puts a task or step back at its place among the others. Those that were put away stand by their time, the newest
 * first, and all others by their `order`.
 */
export function insertInPlace(tasks: readonly Task[] = [], task: Task): Task[] {
  const { order: place = Infinity } = task;
  const time = toTimePutAway(task);
  const next = tasks.findIndex((other) =>
    time ? toTimePutAway(other) <= time : (other.order ?? 0) > place,
  );
  return tasks.toSpliced(next < 0 ? tasks.length : next, 0, task);
}

const toTimePutAway = ({ cancelledAt, archivedAt }: Task) => cancelledAt ?? archivedAt ?? '';

/**
 * Numbers the tasks in their present order. Those that have their number already stay the same
 * objects, so that only the moved ones are synchronised.
 */
export function renumberOrder(tasks: readonly Task[], now: string): Task[] {
  return tasks.map((task, order) =>
    task.order === order ? task : { ...task, order, updatedAt: now, orderUpdatedAt: now },
  );
}

/** The `order` of a new task at the end of the list. */
export function nextOrder(tasks: readonly Task[]): number {
  return Math.max(-1, ...tasks.map(({ order }) => order ?? -1)) + 1;
}

/** The `order` of the first of `count` new tasks at the start of the list. */
export function topOrder(tasks: readonly Task[], count: number): number {
  return Math.min(0, ...tasks.map(({ order }) => Number(order) || 0)) - count;
}

/**
 * Whether two records are stored alike. A move or a cancel is refused if the stored record is not
 * the one that the user saw.
 */
export function isSameRecord(left: Task, right: Task): boolean {
  // Leaves out the notes for merges, which are added only when a record is stored.
  return JSON.stringify(left, skipEdits) === JSON.stringify(right, skipEdits);
}
