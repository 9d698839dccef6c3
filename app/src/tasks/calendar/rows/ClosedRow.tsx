/*
 * Renders one calendar item as a collapsed row that calls `onExpand` when pressed. Ticking and
 * deleting go through the shared `changes`, so both can be undone there. A step shows its time and
 * the name of its task, whereas a task shows its due date, the count of its steps and, while
 * active, a delete button.
 */
import type { TFunction } from 'i18next';
import { ListTreeIcon, Trash2Icon } from 'lucide-react';
import { getTagColorClasses } from '../../../records/task/stickyStyle';
import { asTaskList } from '../../../records/task/task';
import { useTaskName } from '../../../references/useTaskName';
import { PressableText } from '../../pieces/PressableText';
import { TaskTextWithReferences } from '../../pieces/TaskTextWithReferences';
import { type CalendarItem, getTimeOfDay, isClosed } from '../calendarItems';
import type { CalendarChanges } from '../changes/useCalendarChanges';
import { ItemCheckbox } from '../ItemCheckbox';
import { DueChip } from './DueChip';

type ClosedRowProps = {
  item: CalendarItem;
  /**
   * Only disables the delete button; whether the button is there depends on the item's type and
   * status.
   */
  canDelete: boolean;
  changes: CalendarChanges;
  t: TFunction;
  onExpand: () => void;
};

/** A closed row of the list: a task, or a step with the name of its task. */
export function ClosedRow({ item, canDelete, changes, t, onExpand }: ClosedRowProps) {
  const { dueDate, parent } = item;
  const isDone = isClosed(item);
  // Gives a list to count even if the item has no `subtasks`. With two of three steps done the row
  // shows 2/3, and without steps it shows no count.
  const steps = asTaskList(item.subtasks);
  // Shown by itself only for a step. A task gets its time from `DueChip`, together with the day.
  const time = getTimeOfDay(dueDate);
  const isStep = item.type === 'subtask';
  const name = useTaskName(item);
  // Called even without a parent, because hooks must run in the same order on every render. The
  // result is used only where `parent` is set.
  const parentName = useTaskName(parent);

  // The button stretched over the row has no handler of its own: its click from the keyboard
  // bubbles to the div, so a second handler there would expand the row twice. It ignores the
  // pointer, so that mouse clicks reach what lies beneath. The step count and the delete button
  // share one grid cell, which is why the count of an active task fades on hover; without hover
  // they stand side by side.
  return (
    // biome-ignore lint/a11y: the button inside opens the row for the keyboard.
    <div
      onClick={onExpand}
      className={`hover-area group/row relative flex cursor-pointer select-none items-start gap-1 rounded-control px-1.5 py-1.5 text-note coarse:py-2.5 ${getTagColorClasses(item.colorClass ?? item.mainTaskColor, 'bg-sunken')} ${isDone ? 'opacity-60' : ''}`}
    >
      <button
        type="button"
        aria-label={name}
        aria-expanded={false}
        data-row-start
        className="pointer-events-none absolute inset-0 rounded-control"
      />
      <ItemCheckbox item={item} changes={changes} t={t} className="calendar-task-checkbox" />
      <PressableText className="min-w-0 grow py-px">
        {isStep && time && <span className="me-1.5 tabular-nums">{time}</span>}
        {!isStep && <DueChip dueDate={dueDate} t={t} className="me-1.5" />}
        <span
          className={`ph-no-capture analytics-task-item break-words ${isDone ? 'line-through' : ''}`}
        >
          <TaskTextWithReferences text={item.text} task={item} />
        </span>
        {parent && (
          <span className="ph-no-capture flex items-center gap-1 text-hint opacity-85">
            <ListTreeIcon className="size-3 shrink-0" />
            <span className="truncate">{parentName}</span>
          </span>
        )}
      </PressableText>
      {!isStep && (
        <span className="grid shrink-0 place-items-center *:col-start-1 *:row-start-1 [@media(hover:none)]:flex">
          {steps.length > 0 && (
            <span
              className={`calendar-subtask-count px-1 text-hint tabular-nums ${item.status === 'active' ? 'group-hover/row:opacity-0 group-has-[.calendar-cancel-button:focus-visible]/row:opacity-0' : ''}`}
            >
              {steps.filter(({ done }) => done === true).length}/{steps.length}
            </span>
          )}
          {item.status === 'active' && (
            <button
              type="button"
              title={t('common.delete')}
              aria-label={t('common.delete')}
              disabled={!canDelete}
              onClick={(event) => {
                // Otherwise the click would bubble to the row and also expand the task that is
                // being deleted.
                event.stopPropagation();
                changes.deleteCalendarTask(item.id);
              }}
              className="calendar-cancel-button quiet touch-target press grid size-5 place-items-center rounded-full hover:bg-surface/60"
            >
              <Trash2Icon className="size-3.5" />
            </button>
          )}
        </span>
      )}
    </div>
  );
}
