import type { Task, TaskId } from '../../../records/task/task';
import type { TaskOperations } from '../taskOperations';

/** What the rows ask of the list around them. The functions stay the same over all renders. */
export type RowActions = Pick<TaskOperations, 'toggleTask' | 'addSubtask'> & {
  expand: (id: TaskId) => void;
  collapse: () => void;
  editDate: (task: Task) => void;
  cancel: (id: TaskId) => void;
};
