import { type FocusEvent, type MouseEvent, memo, useState } from 'react';
import { getTagColorClasses } from '../../../records/task/stickyStyle';
import type { Task, TaskId } from '../../../records/task/task';
import { DueDateBadge } from '../../DueDateBadge';
import { NewStepField } from '../../pieces/NewStepField';
import { useHasNewStep } from '../../pieces/newSteps';
import { SubtaskList } from '../../pieces/SubtaskList';
import { TaskTextEditor } from '../../pieces/TaskTextEditor';
import { useTextEditing } from '../../pieces/useTextEditing';
import { TaskDetails } from '../TaskDetails';
import type { ArchiveTab } from '../view/useArchiveView';
import { ArchivedTaskActions } from './ArchivedTaskActions';
import { ArchivedText } from './ArchivedText';
import type { ArchiveActions } from './archiveActions';

type ArchivedTaskProps = {
  task: Task;
  tab: ArchiveTab;
  isEdited: boolean;
  onEdit: (id: TaskId | null) => void;
  previewId: string | null;
  isCopied: boolean;
  actions: ArchiveActions;
};

/** Thousands of rows may be mounted, so each renders again only when its own task or state changes. */
export const ArchivedTask = memo(function ArchivedTask({
  task,
  tab,
  isEdited,
  onEdit,
  previewId,
  isCopied,
  actions,
}: ArchivedTaskProps) {
  const { subtaskEditing, ...editing } = useTextEditing(task, {
    text: 'archived',
    step: 'archivedSubtask',
  });
  const hasNewStep = useHasNewStep(task);
  // A deleted task gets no more steps, but one may have been half-written when it was deleted.
  const [takesSteps, setTakesSteps] = useState(tab === 'completed');
  if (hasNewStep && !takesSteps) setTakesSteps(true);
  const edit = () => onEdit(task.id);
  const startText = (event: MouseEvent) => {
    editing.startText(event);
    edit();
  };

  // Finished tasks keep the colour of their note. Muted parts then take its text colour, to stay
  // readable.
  const color = tab === 'completed' && getTagColorClasses(task.colorClass, '');

  const leave = ({ currentTarget, relatedTarget: next }: FocusEvent) => {
    if (next && !currentTarget.contains(next) && !next.closest('[role=menu], [role=listbox]')) {
      onEdit(null);
    }
  };

  return (
    <li
      data-record-id={task.id}
      data-former-ids={task.previousTaskIds?.join(' ')}
      // The field with a half-written step stays for the next one, and when it is emptied.
      onInput={edit}
      onSubmit={edit}
      onBlur={isEdited ? leave : undefined}
      // In a preview, the row is not contained, because menus that open in it may reach beyond it.
      className={previewId === null ? '[contain-intrinsic-size:auto_38px] skip-unseen' : ''}
    >
      <div className={`hover-area rounded-note px-3.5 py-2 ${color || 'bg-sunken'}`}>
        <div className={color ? '[--muted:currentcolor]' : ''}>
          <div className="flex items-start gap-2">
            {editing.part === 'text' ? (
              <TaskTextEditor {...editing.textEditorProps} data-task-editor-focus="brainDump" />
            ) : (
              <ArchivedText task={task} onEdit={startText} />
            )}
            <ArchivedTaskActions
              task={task}
              state={tab}
              copied={isCopied}
              onCopy={() => actions.copyTasks([task], String(task.id))}
              onLike={() => actions.toggleFavorite(task.id)}
              onReuse={() => actions.reuse(task)}
              onRestore={() => actions.restore(task)}
              onDelete={() => actions.remove(task.id)}
            />
          </div>
          <SubtaskList
            {...subtaskEditing}
            textClassName="text-note"
            onStartEdit={(event, step) => {
              subtaskEditing.onStartEdit(event, step);
              edit();
            }}
            onToggle={(id) => actions.toggleArchivedSubtask(task.id, id)}
            renderMeta={(step) => <DueDateBadge date={step.dueDate} />}
          />
        </div>
        {(isEdited || hasNewStep) && takesSteps && (
          <NewStepField
            task={task}
            onAdd={(text) => actions.addSubtask(task, text)}
            mentionKey="archivedSubInput"
            autoFocus={false}
          />
        )}
      </div>
      {previewId !== null && <TaskDetails task={task} />}
    </li>
  );
});
