/*
 * Shows a task as an open note and connects its editors, its steps and its drag marks to the row's
 * actions. One `useTextEditing` serves the whole note: its `part` decides whether the title is an
 * editor or pressable text, and its `subtaskEditing` goes down to the step list. `TaskRow` also
 * keeps this component mounted for a task that is not expanded while its text or a step is being
 * edited, so `isExpanded` may be false here.
 */
import { Trash2Icon } from 'lucide-react';
import { useTranslation } from 'react-i18next';
import { useTouchDevice } from '../../../hooks/useTouchDevice';
import type { TaskId } from '../../../records/task/task';
import { ModuleCollapseButton } from '../../../ui/ModuleCollapseButton';
import { formatDateForInput } from '../../../utils/dateUtils';
import { idEquals } from '../../../utils/taskIdentity';
import { DueDateBadge } from '../../DueDateBadge';
import type { TaskListDrag } from '../../drag/taskListDrag';
import { EditableText } from '../../pieces/EditableText';
import { NewStepField } from '../../pieces/NewStepField';
import { SubtaskList } from '../../pieces/SubtaskList';
import { TaskCard } from '../../pieces/TaskCard';
import { TaskTextEditor } from '../../pieces/TaskTextEditor';
import { TaskTextWithReferences } from '../../pieces/TaskTextWithReferences';
import { useTextEditing } from '../../pieces/useTextEditing';
import { TaskDetails } from '../TaskDetails';
import { TaskCheckbox } from './TaskCheckbox';
import type { OpenTaskProps } from './TaskRow';

/** An open note: the text of the task, its steps, and a field for another step. */
export default function OpenTask({ task, isExpanded, actions, drag, previewId }: OpenTaskProps) {
  const { t } = useTranslation();
  const isTouch = useTouchDevice();
  const editing = useTextEditing(task, { text: 'task', step: 'subtask' });

  // False unless the task's own text is being edited, so it serves both as a test and as the
  // element to show.
  const editor = editing.part === 'text' && (
    <TaskTextEditor {...editing.textEditorProps} data-task-editor-focus="brainDump" />
  );

  // If a text could not be saved, its editor stays open in the note while another task is opened.
  if (!isExpanded && editor) {
    return (
      <TaskCard task={task} style={{}} className="flex items-start gap-2.5">
        <TaskCheckbox task={task} actions={actions} />
        {editor}
      </TaskCard>
    );
  }

  // A task that is not expanded gets here too while one of its steps is being edited, because
  // `editor` is then false. It shows the full note, as the step's editor is in the list below.
  const date = formatDateForInput(task.dueDate);
  return (
    <TaskCard task={task} expanded>
      <div className="flex items-start gap-2.5">
        <TaskCheckbox task={task} actions={actions} />
        {editor || (
          <EditableText
            label={t('calendar.editTaskTitle')}
            onEdit={editing.startText}
            className={`font-medium ${task.done === true ? 'text-muted line-through' : ''}`}
          >
            <TaskTextWithReferences text={task.text} task={task} />
            {date && <span className="font-normal text-muted"> {date}</span>}
          </EditableText>
        )}
        {isTouch && (
          <button
            type="button"
            title={t('common.delete')}
            aria-label={t('common.delete')}
            onClick={() => actions.cancel(task.id)}
            className="touch-target press grid size-7 shrink-0 place-items-center rounded-full text-muted"
          >
            <Trash2Icon className="size-4" />
          </button>
        )}
        <span className="-my-0.5">
          <ModuleCollapseButton
            onCollapse={() => {
              // Saves before the collapse, which can replace this note with the closed one and
              // take the editor away. If the text is still being edited afterwards, the short form
              // above keeps its editor on screen.
              editing.save(true);
              actions.collapse();
            }}
          />
        </span>
      </div>
      <Steps task={task} actions={actions} drag={drag} editing={editing.subtaskEditing} />
      {previewId !== null && <TaskDetails task={task} />}
    </TaskCard>
  );
}

type StepsProps = Pick<OpenTaskProps, 'task' | 'actions' | 'drag'> & {
  /**
   * Taken from the hook's return type, so that the props follow whatever the hook hands out for
   * steps.
   */
  editing: ReturnType<typeof useTextEditing>['subtaskEditing'];
};

/**
 * The list of steps with the field for a new one. The data attributes put the task's id, the
 * step's id and its position on each item, so that a step can be identified from its element
 * alone. Toggling passes the task's id first and the step's id as a path of one.
 */
function Steps({ task, actions, drag, editing }: StepsProps) {
  return (
    <>
      <SubtaskList
        {...editing}
        onToggle={(id) => actions.toggleTask(task.id, [id])}
        renderMeta={(subtask) => <DueDateBadge date={subtask.dueDate} />}
        getItemProps={({ id }, index) => ({
          draggable: true,
          className: getDragLook(id, drag),
          'data-braindump-subtask-task-id': task.id,
          'data-braindump-subtask-id': id,
          'data-braindump-subtask-index': index,
        })}
      />
      <NewStepField task={task} onAdd={(text) => actions.addSubtask(task, text)} />
    </>
  );
}

/**
 * The first match wins, so a step that is dragged and also pressed gets only the dashed outline.
 * `TaskRows` passes null for tasks that are not expanded.
 */
function getDragLook(id: TaskId, drag: Partial<TaskListDrag> | null): string {
  if (idEquals(id, drag?.draggedSubtaskId)) return 'outline-2 outline-sky outline-dashed';
  if (idEquals(id, drag?.hoveredSubtaskId)) return 'ring-1 ring-accent';
  return idEquals(id, drag?.pressedSubtaskId) ? 'scale-98 opacity-90' : '';
}
