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
  /** The part of the task that the user is editing. */
  edited?: TextDraft['part'];
  actions: RowActions;
  /** Only for the expanded task, whose steps can be dragged. */
  drag: Partial<TaskListDrag> | null;
  /** The id of the task that a preview shows. Null outside of previews. */
  previewId: string | null;
};

/** Looks like the closed note until its code has loaded. */
export const OpenTask = lazyWithRetry<OpenTaskProps>(
  () => import('./OpenTask'),
  'brain-dump-open-task',
  (task) => (
    <div data-loading>
      <ClosedTask {...task} />
    </div>
  ),
);

/** Hundreds of rows may be mounted, so each renders again only when its own task, index or look changes. */
export const TaskRow = memo(function TaskRow({
  index,
  draggable,
  dragLook,
  ...note
}: TaskRowProps) {
  const { task, isExpanded } = note;
  const edited = useEditedPart(task.id);
  const isOpen = isExpanded || hasEditor(edited);
  return (
    <li
      data-record-id={task.id}
      data-former-ids={task.previousTaskIds?.join(' ')}
      data-braindump-task-id={task.id}
      data-braindump-task-index={index}
      data-testid={`brain-dump-task-${task.id}`}
      draggable={draggable && !isExpanded && !edited}
      className={`min-w-0 max-w-full [contain-intrinsic-size:auto_240px_auto_42px] skip-unseen ${isOpen ? 'w-full rounded-inner' : 'rounded-note'} ${dragLook}`}
    >
      <TaskNote {...note} edited={edited} />
    </li>
  );
});

/** The content of a row. It does not get the index, which changes whenever a task is added above. */
const TaskNote = memo(function TaskNote(props: OpenTaskProps) {
  const isOpen = props.isExpanded || hasEditor(props.edited);
  return isOpen ? <OpenTask {...props} /> : <ClosedTask {...props} />;
});

/** The date has its editor in the closed note. */
const hasEditor = (edited: OpenTaskProps['edited']) => edited === 'text' || edited === 'step';
