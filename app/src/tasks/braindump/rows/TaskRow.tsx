import { memo } from 'react';
import type { Task } from '../../../records/task/task';
import { lazyWithRetry } from '../../../services/lazyWithRetry';
import type { TaskListDrag } from '../../drag/taskListDrag';
import type { TextDraft } from '../../pieces/textDrafts';
import { useEditedPart } from '../../pieces/useTextEditing';
import { ClosedTask } from './ClosedTask';
import type { RowActions } from './rowActions';

type TaskRowProps = Omit<OpenTaskProps, 'edited'> & {
  index: number;
  draggable: boolean;
  dragLook: string;
};

export type OpenTaskProps = {
  task: Task;
  isExpanded: boolean;
  /** Which part of it is being written. */
  edited?: TextDraft['part'];
  actions: RowActions;
  /** For the expanded task, whose steps can be dragged too. */
  drag: Partial<TaskListDrag> | null;
  /** The task that a preview is about. */
  previewId: string | null;
};

/** Until it is there, the note looks as it did before the click. */
export const OpenTask = lazyWithRetry<OpenTaskProps>(
  () => import('./OpenTask'),
  'brain-dump-open-task',
  ClosedTask,
);

/** Hundreds of rows may be mounted: one renders again only when its own place or look changes. */
export const TaskRow = memo(function TaskRow({
  index,
  draggable,
  dragLook,
  ...note
}: TaskRowProps) {
  const { task, isExpanded } = note;
  const edited = useEditedPart(task.id);
  return (
    <li
      data-braindump-task-id={task.id}
      data-braindump-task-index={index}
      data-testid={`brain-dump-task-${task.id}`}
      draggable={draggable && !isExpanded && !edited}
      className={`min-w-0 max-w-full [contain-intrinsic-size:auto_240px_auto_42px] skip-unseen ${isExpanded || edited === 'text' ? 'w-full rounded-inner' : 'rounded-note'} ${dragLook}`}
    >
      <TaskNote {...note} edited={edited} />
    </li>
  );
});

/** Apart from its place, which changes with every task that is added above. */
const TaskNote = memo(function TaskNote(props: OpenTaskProps) {
  return props.isExpanded || props.edited === 'text' ? (
    <OpenTask {...props} />
  ) : (
    <ClosedTask {...props} />
  );
});
