import type { Task, TaskId } from '../../../records/task/task';
import type { TaskOperations } from '../taskOperations';

/** What the archive's rows ask for. The functions stay the same over all renders. */
export type ArchiveActions = Pick<
  TaskOperations,
  'addSubtask' | 'copyTasks' | 'toggleArchivedSubtask' | 'toggleFavorite'
> & {
  restore: (task: Task) => void;
  reuse: (task: Task) => void;
  /** A finished task goes to the cancelled ones, and a cancelled one for good. */
  remove: (id: TaskId) => void;
};
