import { Trash2Icon } from 'lucide-react';
import { type MouseEvent, type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useTouchDevice } from '../../../hooks/useTouchDevice';
import type { Task, TaskId } from '../../../records/task/task';
import { ModuleCollapseButton } from '../../../ui/ModuleCollapseButton';
import { formatDateForInput } from '../../../utils/dateUtils';
import { idEquals } from '../../../utils/taskIdentity';
import { DueDateBadge } from '../../DueDateBadge';
import type { TaskListDrag } from '../../drag/taskListDrag';
import { SubtaskInput } from '../../pieces/SubtaskInput';
import { SubtaskList } from '../../pieces/SubtaskList';
import { TaskCard } from '../../pieces/TaskCard';
import { TaskTextWithReferences } from '../../pieces/TaskTextWithReferences';
import { getEditText } from '../getEditText';
import type { RowActions } from './rowActions';

type OpenTaskProps = {
  task: Task;
  checkbox: ReactNode;
  /** Takes the place of the text while that is edited. */
  editor: ReactNode;
  actions: RowActions;
  drag: TaskListDrag | null;
  onEditText: (event: MouseEvent) => void;
  onCollapse: () => void;
};

/** The note unfolded: its text, its steps and room for another one. */
export function OpenTask({
  task,
  checkbox,
  editor,
  actions,
  drag,
  onEditText,
  onCollapse,
}: OpenTaskProps) {
  const { t } = useTranslation();
  const isTouch = useTouchDevice();
  const [step, setStep] = useState('');
  const [edited, setEdited] = useState<{ id: TaskId; text: string } | null>(null);
  const date = formatDateForInput(task.dueDate);

  return (
    <TaskCard task={task} expanded>
      <div className="flex items-start gap-2.5">
        {checkbox}
        {editor || (
          // biome-ignore lint/a11y: the button inside starts editing for the keyboard.
          <div
            onClick={onEditText}
            className={`ph-no-capture relative min-w-0 grow cursor-text whitespace-pre-wrap break-words ${task.done === true ? 'text-muted line-through' : ''}`}
          >
            <button
              type="button"
              aria-label={t('calendar.editTaskTitle')}
              data-row-start
              className="pointer-events-none absolute inset-0 rounded-control"
            />
            <TaskTextWithReferences text={task.text} task={task} />
            {date && <span className="ms-2 text-muted">{date}</span>}
          </div>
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
        <ModuleCollapseButton onCollapse={onCollapse} />
      </div>
      <SubtaskList
        subtasks={task.subtasks}
        editing={{
          id: edited?.id ?? null,
          text: edited?.text ?? '',
          onStart: (subtask) => setEdited({ id: subtask.id, text: getEditText(subtask) }),
          onChange: (text) => setEdited((edited) => edited && { ...edited, text }),
          onSave: () => {
            if (edited && actions.saveSubtaskEdit(task.id, edited.id, edited.text)) setEdited(null);
          },
          onCancel: () => setEdited(null),
          mentionKey: 'subtask',
        }}
        onToggle={(id) => actions.toggleTask(task.id, [id])}
        renderMeta={(subtask) => <DueDateBadge date={subtask.dueDate} />}
        getItemProps={(subtask, index) => ({
          draggable: !edited,
          className: getDragLook(subtask.id, drag),
          'data-braindump-subtask-task-id': task.id,
          'data-braindump-subtask-id': subtask.id,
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
    </TaskCard>
  );
}

function getDragLook(id: TaskId, drag: TaskListDrag | null): string {
  if (idEquals(id, drag?.draggedSubtaskId)) return 'outline-2 outline-sky outline-dashed';
  if (idEquals(id, drag?.hoveredSubtaskId)) return 'ring-1 ring-accent';
  return idEquals(id, drag?.pressedSubtaskId) ? 'scale-98 opacity-90' : '';
}
