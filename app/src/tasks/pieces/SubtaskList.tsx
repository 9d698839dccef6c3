import { Trash2Icon } from 'lucide-react';
import type { ComponentProps, MouseEvent, ReactNode, SyntheticEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { getTaskLabel } from '../../records/reference/getTaskLabel';
import { asTaskList, type Task, type TaskId } from '../../records/task/task';
import { Checkbox } from '../../ui/Checkbox';
import { idEquals } from '../../utils/taskIdentity';
import { EditableText } from './EditableText';
import { TaskTextEditor } from './TaskTextEditor';
import { TaskTextWithReferences } from './TaskTextWithReferences';

/** Whoever shows the list keeps the text while it is edited, and saves it. */
export type SubtaskEditing = {
  id: TaskId | null;
  text: string;
  caret: number | null;
  onStart: (subtask: Task, event: MouseEvent) => void;
  onChange: (text: string) => void;
  onSave: (isBlur: boolean) => void;
  onCancel: () => void;
  /** Names the field for the reference picker. */
  mentionKey?: string;
};

type SubtaskListProps = {
  subtasks: readonly Task[] | undefined;
  editing: SubtaskEditing;
  onToggle: (id: TaskId) => void;
  /** Without it a sub-task is deleted by emptying its text. */
  onDelete?: (id: TaskId) => void;
  variant?: 'brainDump' | 'calendar';
  textClassName?: string;
  /** More of a row: its marks and handlers, and whether it is `draggable` while none is edited. */
  getItemProps?: (subtask: Task, index: number) => ComponentProps<'li'>;
  renderText?: (subtask: Task) => ReactNode;
  /** What stands behind the text, for example its date. */
  renderMeta?: (subtask: Task) => ReactNode;
};

export function SubtaskList({
  subtasks,
  editing,
  onToggle,
  onDelete,
  variant = 'brainDump',
  textClassName = '',
  getItemProps,
  renderText = (subtask) => <TaskTextWithReferences text={subtask.text} task={subtask} />,
  renderMeta,
}: SubtaskListProps) {
  const { t } = useTranslation();
  const steps = asTaskList(subtasks);
  const isEditing = steps.some(({ id }) => idEquals(id, editing.id));
  if (!steps.length) return null;

  return (
    <ul className="flex flex-col">
      {steps.map((subtask, index) => {
        const { className = '', ...itemProps } = getItemProps?.(subtask, index) ?? {};
        return (
          <li
            key={subtask.id}
            onDragOver={(event) => event.preventDefault()}
            {...itemProps}
            draggable={itemProps.draggable && !isEditing}
            className={`hover-area flex min-h-8 items-start gap-2.5 rounded-control py-1 ${className}`}
          >
            <Checkbox
              variant="brainDump"
              shape="circle"
              checked={subtask.done}
              onChange={() => onToggle(subtask.id)}
              ariaLabel={getTaskLabel(subtask)}
              className="analytics-subtask-checkbox"
            />
            {idEquals(subtask.id, editing.id) ? (
              <form
                className="min-w-0 grow"
                onSubmit={(event) => {
                  event.preventDefault();
                  editing.onSave(false);
                }}
                {...KEPT_FROM_THE_ROW}
              >
                <TaskTextEditor
                  autoFocus
                  initialCaretOffset={editing.caret}
                  value={editing.text}
                  onChange={(event) => editing.onChange(event.target.value)}
                  onSave={editing.onSave}
                  onCancel={editing.onCancel}
                  aria-label={t('calendar.editTaskTitle')}
                  data-board-mention={editing.mentionKey}
                  data-task-editor-focus={variant === 'brainDump' ? variant : undefined}
                  className={textClassName}
                />
              </form>
            ) : (
              <>
                <EditableText
                  label={`${t('calendar.editTaskTitle')}: ${getTaskLabel(subtask)}`}
                  onEdit={(event) => editing.onStart(subtask, event)}
                  className={`${subtask.done === true ? 'text-muted line-through' : ''} ${textClassName}`}
                >
                  {renderText(subtask)}
                  {renderMeta?.(subtask)}
                </EditableText>
                {onDelete && !isEditing && (
                  <button
                    type="button"
                    aria-label={t('common.delete')}
                    onClick={(event) => {
                      event.stopPropagation();
                      onDelete(subtask.id);
                    }}
                    className="quiet touch-target press grid size-6 shrink-0 place-items-center text-muted hover:text-danger-ink"
                  >
                    <Trash2Icon className="size-3.5" />
                  </button>
                )}
              </>
            )}
          </li>
        );
      })}
    </ul>
  );
}

const stop = (event: SyntheticEvent) => event.stopPropagation();
const KEPT_FROM_THE_ROW = {
  onTouchStart: stop,
  onTouchMove: stop,
  onTouchEnd: stop,
  onTouchCancel: stop,
  onDragStart: stop,
  onDragEnter: stop,
  onDragOver: stop,
};
