import { memo } from 'react';
import type { Task } from '../../../records/task/task';
import { lazyWithRetry } from '../../../services/lazyWithRetry';
import type { TaskListDrag } from '../../drag/taskListDrag';
import { ClosedTask } from './ClosedTask';
import type { EditedPart, RowActions } from './rowActions';

export type TaskRowProps = {
  task: Task;
  isExpanded: boolean;
  edited: EditedPart | null;
  actions: RowActions;
  /** For the expanded task, whose steps can be dragged too. */
  drag: Partial<TaskListDrag> | null;
  /** The task or the step of it that a preview is about. */
  previewId: string | null;
};

/** Until it is there, the note looks as it did before the click. */
export const OpenTask = lazyWithRetry<TaskRowProps>(
  () => import('./OpenTask'),
  'brain-dump-open-task',
  ClosedTask,
);

/** Hundreds of rows may be mounted: one renders again only when its own record or state changes. */
export const TaskRow = memo(function TaskRow(props: TaskRowProps) {
  return props.isExpanded || props.edited === 'text' ? (
    <OpenTask {...props} />
  ) : (
    <ClosedTask {...props} />
  );
});
