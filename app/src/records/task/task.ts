import type { EditTimes } from '../editTimes';

/** A number, but in older records and those of other programs a text. Compare ids with `idEquals`. */
export type TaskId = number | string;

export type TaskListKey = 'nefo-tasks' | 'nefo-archived-tasks' | 'nefo-cancelled-tasks';

/** The pages of the task list. A task without one of these names is on the primary page. */
export type TaskPartition = 'brain-dump-primary' | 'brain-dump-secondary' | 'all';

export type LifecycleEvent = { id: string; type: 'cancelled' | 'restored'; at: string };

/** What every record of the three task lists may carry; sub-tasks have the same shape. */
export type Task = {
  id: TaskId;
  text: string;
  done?: boolean;
  /** Times are ISO texts; a due date is `YYYY-MM-DD` for a whole local day. */
  completedAt?: string | null;
  /** In milliseconds if the time was read from the id of an older record. */
  createdAt?: string | number;
  updatedAt?: string;
  order?: number;
  orderUpdatedAt?: string;
  partition?: string;
  dueDate?: string | null;
  /** The look of the sticky note: stored class names and an angle in degrees. */
  colorClass?: string;
  sizeClass?: string;
  rotation?: number;
  subtasks?: readonly Task[];
  liked?: boolean;
  archivedAt?: string;
  cancelledAt?: string;
  cancelledFrom?: TaskListKey;
  lifecycleEvents?: LifecycleEvent[];
  /** Former ids that still lead to this task. */
  previousTaskIds?: string[];
  boardItemIds?: TaskId[];
  calendarOrder?: number;
  source?: string;
  mergedInto?: TaskId;
  mergeOperationId?: string;
  _edits?: EditTimes;
};

/** Leaves out the empty entries of a list that a component gets. Stored lists are read by `readTasks`. */
export function asTaskList(tasks: unknown): readonly Task[] {
  if (!Array.isArray(tasks)) return [];
  return tasks.every(Boolean) ? tasks : tasks.filter(Boolean);
}
