import type { Task, TaskId } from '../../../records/task/task';
import type { TaskOperations } from '../taskOperations';

/**
 * What a row calls when the user acts on it. The functions stay the same over all renders, so that
 * rows need not render again.
 */
export type RowActions = Pick<TaskOperations, 'toggleTask' | 'addSubtask'> & {
  expand: (id: TaskId) => void;
  collapse: () => void;
  editDate: (task: Task) => void;
  /** Moves the task to the cancelled ones. The button is called “Delete”. */
  cancel: (id: TaskId) => void;
};
