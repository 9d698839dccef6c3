import type { Task, TaskId } from '../../../records/task/task';
import type { TaskOperations } from '../taskOperations';

/**
 * What a row of the archive calls when the user acts on it. The functions stay the same over all
 * renders, so that rows need not render again.
 */
export type ArchiveActions = Pick<
  TaskOperations,
  'addSubtask' | 'copyTasks' | 'toggleArchivedSubtask' | 'toggleFavorite'
> & {
  restore: (task: Task) => void;
  reuse: (task: Task) => void;
  /** Moves a finished task to the cancelled ones, and deletes a cancelled one for good. */
  remove: (id: TaskId) => void;
};
