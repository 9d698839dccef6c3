import type { Task, TaskId, TaskPartition } from '../../../records/task/task';
import { addLifecycleEvent } from '../../../records/task/taskLifecycle';
import { BRAIN_DUMP_PARTITIONS, getTaskPartition } from '../../../records/task/taskPartition';
import { taskWithPreviousId } from '../../../utils/taskIdentity';

/** The page that a task returns to from the archive: its own, or else the one that is shown. */
export function getReturnPage(task: Task, shown: TaskPartition): TaskPartition {
  if (task.partition && task.partition !== 'all') return getTaskPartition(task);
  return shown === 'all' ? BRAIN_DUMP_PARTITIONS.primary : shown;
}

/**
 * Restores a cancelled task under a new id. It keeps its old id as a former one, so that links
 * still lead to it.
 */
export function restoreAsNew(task: Task, id: TaskId, now: string): Task {
  const isFinished = task.cancelledFrom === 'nefo-archived-tasks';
  return {
    ...addLifecycleEvent(taskWithPreviousId(task, id), 'restored', now),
    ...(!isFinished && { done: false, completedAt: null }),
    cancelledAt: undefined,
    cancelledFrom: undefined,
    updatedAt: now,
  };
}

/**
 * Copies a finished task as an open one, with its text and steps, but with new ids and without its
 * history.
 */
export function copyAsOpen(task: Task, takeId: () => TaskId, now: string): Task {
  return {
    ...task,
    id: takeId(),
    done: false,
    completedAt: null,
    dueDate: null,
    createdAt: now,
    updatedAt: now,
    subtasks: task.subtasks?.map((subtask) => copyAsOpen(subtask, takeId, now)),
    archivedAt: undefined,
    liked: undefined,
    lifecycleEvents: undefined,
    previousTaskIds: undefined,
  };
}
