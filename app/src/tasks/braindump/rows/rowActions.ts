import type { TaskId } from '../../../records/task/task';
import type { TaskOperations } from '../taskOperations';

/** What the rows ask of the list around them. The functions stay the same over all renders. */
export type RowActions = Pick<
  TaskOperations,
  'toggleTask' | 'saveTaskEdit' | 'saveSubtaskEdit' | 'saveDueDateEdit' | 'addSubtask'
> & {
  expand: (id: TaskId) => void;
  collapse: () => void;
  /** Opens the editor of one part of a task, or closes it without a part. */
  edit: (id: TaskId, part?: EditedPart) => void;
  cancel: (id: TaskId) => void;
};

export type EditedPart = 'text' | 'date';
