import { Trash2Icon } from 'lucide-react';
import { type MouseEvent, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useTouchDevice } from '../../../hooks/useTouchDevice';
import type { TaskId } from '../../../records/task/task';
import { ModuleCollapseButton } from '../../../ui/ModuleCollapseButton';
import { formatDateForInput } from '../../../utils/dateUtils';
import { idEquals } from '../../../utils/taskIdentity';
import { DueDateBadge } from '../../DueDateBadge';
import type { TaskListDrag } from '../../drag/taskListDrag';
import { EditableText } from '../../pieces/EditableText';
import { SubtaskInput } from '../../pieces/SubtaskInput';
import { SubtaskList } from '../../pieces/SubtaskList';
import { TaskCard } from '../../pieces/TaskCard';
import { TaskTextEditor } from '../../pieces/TaskTextEditor';
import { TaskTextWithReferences } from '../../pieces/TaskTextWithReferences';
import { openDraft, saveDraft, type TextDraft } from '../../pieces/textDraft';
import { TaskDetails } from '../TaskDetails';
import { useSubtaskEditing } from '../useSubtaskEditing';
import { TaskCheckbox } from './TaskCheckbox';
import type { OpenTaskProps } from './TaskRow';

/** The note unfolded: its text, its steps and room for another one. */
export default function OpenTask({
  task,
  isExpanded,
  edited,
  actions,
  drag,
  previewId,
}: OpenTaskProps) {
  const { t } = useTranslation();
  const isTouch = useTouchDevice();
  const [draft, setDraft] = useState<TextDraft>({ opened: '', text: '', caret: null });
  const isComposing = useRef(false);

  const editText = (event: MouseEvent) => {
    setDraft(openDraft(task, event));
    actions.edit(task.id, 'text');
  };
  const saveText = () => {
    const save = (text: string) => actions.saveTaskEdit(task.id, text);
    if (saveDraft(draft, save)) actions.edit(task.id);
  };

  const isEdited = edited === 'text';
  const editor = isEdited && (
    <TaskTextEditor
      autoFocus
      initialCaretOffset={draft.caret}
      value={draft.text}
      onChange={({ target }) => setDraft({ ...draft, text: target.value })}
      onSave={saveText}
      onCompositionStart={() => {
        isComposing.current = true;
      }}
      onCompositionEnd={() => {
        isComposing.current = false;
      }}
      aria-label={t('calendar.editTaskTitle')}
      data-board-mention="task"
      data-task-editor-focus="brainDump"
    />
  );

  // A text that could not be saved stays open when another task takes the place.
  if (!isExpanded) {
    return (
      <TaskCard task={task} style={{}} className="flex items-start gap-2.5">
        <TaskCheckbox task={task} actions={actions} />
        {editor}
      </TaskCard>
    );
  }

  const date = formatDateForInput(task.dueDate);
  return (
    <TaskCard task={task} expanded>
      <div className="flex items-start gap-2.5">
        <TaskCheckbox task={task} actions={actions} />
        {editor || (
          <EditableText
            label={t('calendar.editTaskTitle')}
            onEdit={editText}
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
              if (isEdited && !isComposing.current) saveText();
              actions.collapse();
            }}
          />
        </span>
      </div>
      <Steps task={task} actions={actions} drag={drag} />
      {previewId !== null && <TaskDetails task={task} previewId={previewId} />}
    </TaskCard>
  );
}

function Steps({ task, actions, drag }: Pick<OpenTaskProps, 'task' | 'actions' | 'drag'>) {
  const [step, setStep] = useState('');
  const editing = useSubtaskEditing('subtask', (id, text) =>
    actions.saveSubtaskEdit(task.id, id, text),
  );
  return (
    <>
      <SubtaskList
        subtasks={task.subtasks}
        editing={editing}
        onToggle={(id) => actions.toggleTask(task.id, [id])}
        renderMeta={(subtask) => <DueDateBadge date={subtask.dueDate} />}
        getItemProps={({ id }, index) => ({
          draggable: editing.id === null,
          className: getDragLook(id, drag),
          'data-braindump-subtask-task-id': task.id,
          'data-braindump-subtask-id': id,
          'data-braindump-subtask-index': index,
        })}
      />
      <SubtaskInput
        value={step}
        onChange={setStep}
        onSubmit={() => {
          if (actions.addSubtask(task.id, step)) setStep('');
        }}
      />
    </>
  );
}

function getDragLook(id: TaskId, drag: Partial<TaskListDrag> | null): string {
  if (idEquals(id, drag?.draggedSubtaskId)) return 'outline-2 outline-sky outline-dashed';
  if (idEquals(id, drag?.hoveredSubtaskId)) return 'ring-1 ring-accent';
  return idEquals(id, drag?.pressedSubtaskId) ? 'scale-98 opacity-90' : '';
}
