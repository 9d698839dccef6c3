/*
 * Turns a captured text into a sub-task and appends it to the record reached through `parentId`
 * and then `path`. The text, date and id are settled before the tree is touched, and a refusal
 * hands back the given list itself.
 */
import { dropDates, parseTaskLine } from './captureParser';
import type { Task, TaskId } from './task';
import { nextFreeTaskId } from './taskIds';
import { changeAtPath, nextOrder } from './taskTree';

type AddSubtaskOptions = {
  now: string;
  reservedCollections?: readonly (readonly Task[])[];
  reservedIds?: readonly TaskId[];
  startId?: number;
};

/** Adds a text, with its date, as the last sub-task of the record that the path leads to. */
export function addSubtaskAtPath(
  tasks: readonly Task[],
  parentId: TaskId,
  path: readonly TaskId[],
  line: string,
  { now, reservedCollections = [], reservedIds, startId }: AddSubtaskOptions,
): { tasks: readonly Task[]; added: boolean } {
  // `dropDates` keeps line breaks, so the text is not taken from `parseTaskLine` below.
  const text = dropDates(line);
  const { date: dueDate } = parseTaskLine(line);
  const id = nextFreeTaskId([tasks, ...reservedCollections], reservedIds, startId);
  if (!text || id === null || ![tasks, path].every(Array.isArray)) return { tasks, added: false };

  const changed = changeAtPath(tasks, [parentId, ...path], now, (parent) => {
    const subtasks = parent.subtasks ?? [];
    const order = nextOrder(subtasks);
    const subtask = { id, text, dueDate, done: false, order, createdAt: now, updatedAt: now };
    return { ...parent, subtasks: [...subtasks, subtask] };
  });
  // A path that leads nowhere yields the same list, so identity shows whether anything was added.
  return { tasks: changed, added: changed !== tasks };
}
