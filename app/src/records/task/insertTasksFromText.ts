import type { CapturedTask } from '../../../supabase/functions/_shared/brainDumpInput';
import { parseBrainDumpText } from './captureParser';
import { createTaskRecord } from './createTaskRecord';
import type { Task, TaskId, TaskPartition } from './task';
import { freeTaskIds } from './taskIds';
import { nextOrder, topOrder } from './taskTree';

type InsertOptions = {
  partition?: TaskPartition;
  /** The ids in these lists, and `reservedIds`, are not given to new tasks. */
  reservedCollections?: readonly (readonly Task[])[];
  reservedIds?: readonly TaskId[];
  place?: 'first' | 'last';
  now?: string;
  startId?: number;
};

type InsertResult =
  | { ok: true; id: string; ids: string[]; tasks: readonly Task[] }
  | { ok: false; reason: 'invalid' | 'id_unavailable' };

/** Puts the tasks of a captured text on top of the list, in the order of their lines. */
export function insertTasksFromText(
  tasks: readonly Task[],
  text: string,
  options: InsertOptions = {},
): InsertResult {
  // Scripts and other programs also call this, perhaps with values of wrong types.
  const { reservedCollections = [], reservedIds = [] } = options;
  const isSound =
    typeof text === 'string' && [tasks, reservedCollections, reservedIds].every(Array.isArray);
  return insertTasks(tasks, isSound ? parseBrainDumpText(text) : [], options);
}

/** Puts captured tasks on top of the list or at its end, in their order. */
export function insertTasks(
  tasks: readonly Task[],
  captured: readonly CapturedTask[],
  {
    partition,
    reservedCollections = [],
    reservedIds = [],
    place = 'first',
    now = new Date().toISOString(),
    startId = Date.now(),
  }: InsertOptions,
): InsertResult {
  if (!captured.length) return { ok: false, reason: 'invalid' };

  const ids = freeTaskIds([tasks, ...reservedCollections], reservedIds, startId);
  const stamps = () => ({ id: ids.next().value ?? Number.NaN, createdAt: now, updatedAt: now });
  const start = place === 'first' ? topOrder(tasks, captured.length) : nextOrder(tasks);
  const added = captured.map(({ text, dueDate, subtasks }, index) =>
    createTaskRecord(
      text,
      {
        ...stamps(),
        dueDate,
        order: start + index,
        ...(partition && { partition }),
        subtasks: subtasks.map((subtask, order) => ({ ...stamps(), ...subtask, order })),
      },
      now,
    ),
  );
  // The ids may run out at the largest safe integer. If one more is left, every task has got its own.
  if (ids.next().done) return { ok: false, reason: 'id_unavailable' };

  const addedIds = added.map(({ id }) => String(id));
  const all = place === 'first' ? [...added, ...tasks] : [...tasks, ...added];
  return { ok: true, id: addedIds[0] ?? '', ids: addedIds, tasks: all };
}
