/*
 * Connects the shared check box to a task: it shows `done`, is labelled with the task's text
 * label, and leaves the change itself to `toggleTask`, keeping no state.
 */
import { getTaskLabel } from '../../../records/reference/getTaskLabel';
import type { Task } from '../../../records/task/task';
import { Checkbox } from '../../../ui/Checkbox';
import type { RowActions } from './rowActions';

type TaskCheckboxProps = { task: Task; actions: RowActions };

export function TaskCheckbox({ task, actions }: TaskCheckboxProps) {
  return (
    <Checkbox
      variant="brainDump"
      checked={task.done}
      ariaLabel={getTaskLabel(task)}
      onChange={() => actions.toggleTask(task.id)}
      className="analytics-task-checkbox"
    />
  );
}
