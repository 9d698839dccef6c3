/*
 * Shows the steps of a task as rows with a check box, a text and, if wanted, a delete button. It
 * keeps no state: `editingId` picks the row whose text is replaced by an editor, and each key
 * press, save or cancel is reported to the component around, which answers with new props. While a
 * step of this list is edited, dragging and deleting are switched off for all its rows.
 */
import { Trash2Icon } from 'lucide-react';
import {
  type ComponentProps,
  type DragEvent,
  type MouseEvent,
  type ReactNode,
  type Ref,
  type SyntheticEvent,
  useContext,
} from 'react';
import { useTranslation } from 'react-i18next';
import { getTaskLabel } from '../../records/reference/getTaskLabel';
import { asTaskList, type Task, type TaskId } from '../../records/task/task';
import { Checkbox } from '../../ui/Checkbox';
import { idEquals } from '../../utils/taskIdentity';
import { EditableText } from './EditableText';
import { awaitUndo } from './endByKey';
import { LinkedStepContext } from './LinkedStepContext';
import { TaskTextEditor } from './TaskTextEditor';
import { TaskTextWithReferences } from './TaskTextWithReferences';

type SubtaskListProps = {
  subtasks: readonly Task[] | undefined;
  /** The component around the list holds the text while it is edited, and stores it. */
  editingId: TaskId | null;
  /**
   * Belongs to the step with `editingId`. If it is blank when the editor loses the focus,
   * `awaitUndo` is called.
   */
  editingText: string;
  /**
   * Gets the click itself, so that the caller can tell where in the text it happened. When the
   * button was used by keyboard, this is the click which the browser makes from the key.
   */
  onStartEdit: (event: MouseEvent, subtask: Task) => void;
  /**
   * The caret is the start of the selection after the change.
   */
  onEditTextChange: (text: string, caret: number | null) => void;
  /**
   * Submitting the form passes false. The editor calls the same function through its `onSave`.
   */
  onSaveEdit: (isBlur: boolean) => void;
  onCancelEdit: () => void;
  /**
   * Spread last on the editor, so an entry such as `onBlur` or `value` replaces the one set in
   * this component.
   */
  editInputProps?: Partial<ComponentProps<typeof TaskTextEditor>>;
  editInputRef?: Ref<HTMLTextAreaElement>;
  onToggle: (id: TaskId) => void;
  /** Without it a sub-task is deleted by emptying its text. */
  onDelete?: (id: TaskId) => void;
  /**
   * The index is the position among the shown rows, not an id, so it is valid only as long as the
   * order stays the same.
   */
  onDragStart?: (event: DragEvent<HTMLElement>, index: number) => void;
  onDragEnter?: (event: DragEvent<HTMLElement>, index: number) => void;
  onDragEnd?: (event: DragEvent<HTMLElement>) => void;
  variant?: 'brainDump' | 'calendar';
  /**
   * Goes to both the text and its editor, so that they can look alike.
   */
  textClassName?: string;
  /** Further attributes and handlers for a row. */
  getItemProps?: (subtask: Task, index: number) => ComponentProps<'li'>;
  renderText?: (subtask: Task) => ReactNode;
  /** What stands behind the text, for example its date. */
  renderMeta?: (subtask: Task) => ReactNode;
};

export function SubtaskList({
  subtasks,
  editingId,
  editingText,
  onStartEdit,
  onEditTextChange,
  onSaveEdit,
  onCancelEdit,
  editInputProps,
  editInputRef,
  onToggle,
  onDelete,
  onDragStart,
  onDragEnter,
  onDragEnd,
  variant = 'brainDump',
  textClassName = '',
  getItemProps,
  renderText = (subtask) => <TaskTextWithReferences text={subtask.text} task={subtask} />,
  renderMeta,
}: SubtaskListProps) {
  const { t } = useTranslation();
  const linkedStep = useContext(LinkedStepContext);
  const steps = asTaskList(subtasks);
  // False if `editingId` belongs to a step of another list, so rows here then stay draggable.
  const isEditing = steps.some(({ id }) => idEquals(id, editingId));
  // Must stay below the hooks, which React needs in the same order at every render, also when the
  // list becomes empty.
  if (!steps.length) return null;

  return (
    <ul className="flex flex-col">
      {steps.map((subtask, index) => {
        // The order on the row matters. These props come after the row's own drag handlers and
        // replace those of the same name, but `draggable` is set after them, so an edit wins: `{
        // draggable: true }` gives false while a step is edited. Without that entry, a row is
        // draggable only if `onDragStart` is given. The class name is taken out to be joined with
        // the row's classes instead of replacing them.
        const { className = '', ...itemProps } = getItemProps?.(subtask, index) ?? {};
        return (
          <li
            key={subtask.id}
            data-record-id={subtask.id}
            aria-current={idEquals(subtask.id, linkedStep?.id) || undefined}
            onDragStart={(event) => onDragStart?.(event, index)}
            onDragEnter={(event) => onDragEnter?.(event, index)}
            onDragEnd={onDragEnd}
            onDragOver={(event) => event.preventDefault()}
            {...itemProps}
            draggable={!isEditing && (itemProps.draggable ?? Boolean(onDragStart))}
            className={`hover-area flex min-h-8 items-start gap-2.5 rounded-control py-1 aria-current:-mx-1.5 aria-current:px-1.5 aria-current:ring-2 aria-current:ring-accent ${className}`}
          >
            <Checkbox
              variant="brainDump"
              shape="circle"
              checked={subtask.done}
              onChange={() => onToggle(subtask.id)}
              ariaLabel={getTaskLabel(subtask)}
              className="analytics-subtask-checkbox"
            />
            {idEquals(subtask.id, editingId) ? (
              <form
                className="min-w-0 grow"
                onSubmit={(event) => {
                  // Otherwise the browser would submit the form and load the page anew.
                  event.preventDefault();
                  onSaveEdit(false);
                }}
                {...KEPT_FROM_THE_ROW}
              >
                <TaskTextEditor
                  ref={editInputRef}
                  autoFocus
                  value={editingText}
                  onChange={({ target }) => onEditTextChange(target.value, target.selectionStart)}
                  onSave={onSaveEdit}
                  onBlur={() => editingText.trim() || awaitUndo()}
                  onCancel={onCancelEdit}
                  data-task-editor-focus={variant === 'brainDump' ? variant : undefined}
                  className={textClassName}
                  {...editInputProps}
                />
              </form>
            ) : (
              <>
                <EditableText
                  label={`${t('calendar.editTaskTitle')}: ${getTaskLabel(subtask)}`}
                  onEdit={(event) => onStartEdit(event, subtask)}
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
                      // The click must not also reach handlers on the row or around the list,
                      // which may open the task.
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

/**
 * Stops only the way up through React's handlers. The browser's own action, such as selecting
 * text, still happens.
 */
const stop = (event: SyntheticEvent) => event.stopPropagation();
/**
 * Spread on the form around the editor, so that touching or dragging text in it does not start or
 * move a drag of the row. It also keeps the row's `onDragOver` from calling `preventDefault`,
 * which leaves text dragged over the field to the browser.
 */
const KEPT_FROM_THE_ROW = {
  onTouchStart: stop,
  onTouchMove: stop,
  onTouchEnd: stop,
  onTouchCancel: stop,
  onDragStart: stop,
  onDragEnter: stop,
  onDragOver: stop,
};
