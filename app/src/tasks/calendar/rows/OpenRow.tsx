/*
 * Draws a task with its text, its steps and a field for another step, where the closed row stood
 * before. `useTextEditing` holds which text is being edited, and closing the row goes through its
 * `save` first. Ticking, deleting, adding and reordering steps is passed on to `changes` with the
 * task or its id. A step is both a drag source and a drop target inside a row that is one as well,
 * so its handlers for dragging over, leaving and dropping stop the event before the row sees it.
 */
import { type DragEvent, type MouseEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { Task, TaskId } from '../../../records/task/task';
import {
  getScheduleDataAttributes,
  readTaskDragPayload,
} from '../../../records/task/taskDragPayload';
import { ModuleCollapseButton } from '../../../ui/ModuleCollapseButton';
import { idEquals } from '../../../utils/taskIdentity';
import { DueDateBadge } from '../../DueDateBadge';
import { EditableText } from '../../pieces/EditableText';
import { NewStepField } from '../../pieces/NewStepField';
import { SubtaskList } from '../../pieces/SubtaskList';
import { TaskCard } from '../../pieces/TaskCard';
import { TaskTextEditor } from '../../pieces/TaskTextEditor';
import { TaskTextWithReferences } from '../../pieces/TaskTextWithReferences';
import { useTextEditing } from '../../pieces/useTextEditing';
import { type CalendarItem, getDayKey, getTimeOfDay, isClosed } from '../calendarItems';
import type { CalendarChanges } from '../changes/useCalendarChanges';
import { ItemCheckbox } from '../ItemCheckbox';
import { hasLeft } from '../useDropMark';
import { DueChip } from './DueChip';

type OpenRowProps = {
  /**
   * For the row of a step, `GroupRow` passes the task that the step belongs to.
   */
  task: CalendarItem;
  /**
   * Needs the click itself, because `GroupRow` reads the pointer type from its native event.
   */
  onCollapse: (event: MouseEvent) => void;
  selectedDay: string;
  changes: CalendarChanges;
};

/** An open row of the list: the text of the task, its steps, and a field for another step. */
export function OpenRow({ task, onCollapse, selectedDay, changes }: OpenRowProps) {
  const { t } = useTranslation();
  const { part, startText, save, textEditorProps, subtaskEditing } = useTextEditing(task, {
    text: 'calendarTask',
    step: 'calendarSubtask',
  });
  // The step that a drag is held over, which gets a ring. It is local state, so a drag over the
  // steps changes nothing in the group.
  const [hoveredId, setHoveredId] = useState<TaskId | null>(null);

  return (
    <TaskCard
      task={task}
      expanded
      onKeyDown={(event) => {
        // Escape closes the editor here, and must not close the view around the list as well.
        if (part && event.key === 'Escape') event.preventDefault();
      }}
      className="flex flex-col gap-1.5 text-note!"
    >
      {/* biome-ignore lint/a11y: the button in it does the same for the keyboard. */}
      <div onClick={collapse} className="flex cursor-pointer items-start gap-2">
        <ItemCheckbox item={task} changes={changes} t={t} className="calendar-task-checkbox" />
        {part === 'text' ? (
          <TaskTextEditor {...textEditorProps} onClick={(event) => event.stopPropagation()} />
        ) : (
          <EditableText
            label={t('calendar.editTaskTitle')}
            onEdit={(event) => {
              // Without this, the click would reach the `div` around the text, and `collapse`
              // would close the row that is about to be edited.
              event.stopPropagation();
              startText(event);
            }}
            className={isClosed(task) ? 'text-muted line-through' : ''}
          >
            <span data-calendar-edit-hit-area>
              <TaskTextWithReferences text={task.text} task={task} />
            </span>
            <div className="-ms-1.5">
              <DueChip dueDate={task.dueDate} t={t} />
            </div>
          </EditableText>
        )}
        <ModuleCollapseButton onCollapse={collapse} />
      </div>
      <SubtaskList
        variant="calendar"
        {...subtaskEditing}
        onToggle={(id) => changes.toggleCalendarSubtask(task.id, id)}
        onDelete={(id) => changes.removeCalendarSubtask(task.id, id)}
        getItemProps={getStepProps}
        renderMeta={renderDate}
      />
      <NewStepField task={task} onAdd={(text) => changes.addCalendarSubtask(task, text)} />
    </TaskCard>
  );

  // This and the functions below stand after the `return` and work only because function
  // declarations are hoisted. A `const` arrow function here would never get its value.
  function collapse(event: MouseEvent) {
    // If `save` returns a falsy value, the row stays open with its editor.
    if (save(true)) onCollapse(event);
  }

  function renderDate({ dueDate }: Task) {
    const time = getTimeOfDay(dueDate);
    // The selected day need not be repeated, only a time on it. With 2026-09-18 selected, a step
    // due at 14:30 that day shows the time, one due that day without a time shows nothing, and one
    // due on the 21st shows its date.
    const isSelected = getDayKey(dueDate) === selectedDay;
    if (!dueDate || (isSelected && !time)) return null;
    return (
      <>
        {' '}
        <span className="-ms-3 inline-block">
          <DueDateBadge date={dueDate} label={isSelected ? time : undefined} />
        </span>
      </>
    );
  }

  /**
   * Lets a step be dragged. On another step, it takes the place of that step. On a day, it gets
   * that date.
   */
  function getStepProps(step: Task) {
    // A step without a date of its own is due with its task.
    const dueDate = step.dueDate ?? (getDayKey(task.dueDate) === selectedDay ? selectedDay : null);
    // These are spread last, so they replace fields of the same name in the step. `as const` keeps
    // `type` and `status` from widening to `string`.
    const marks = { type: 'subtask', parentId: task.id, status: 'subtask' } as const;
    const item = { ...step, dueDate, ...marks };
    return {
      ...getScheduleDataAttributes(item),
      draggable: true,
      className: idEquals(step.id, hoveredId) ? 'ring-1 ring-accent' : '',
      onDragStart(event: DragEvent<HTMLElement>) {
        changes.startCalendarDrag(event, item, false);
      },
      // A browser allows a drop only where this default is prevented. Stopping the event keeps
      // `useDropMark` from also marking the whole row as the target.
      onDragOver(event: DragEvent) {
        event.preventDefault();
        event.stopPropagation();
        setHoveredId(step.id);
      },
      onDragLeave(event: DragEvent) {
        event.stopPropagation();
        // This event also bubbles up from the parts of a step, so moving between them must not
        // remove the ring.
        if (hasLeft(event)) setHoveredId(null);
      },
      onDrop(event: DragEvent) {
        event.preventDefault();
        event.stopPropagation();
        // No `dragleave` follows a drop, so the ring is removed here.
        setHoveredId(null);
        const dragged = readTaskDragPayload(event.dataTransfer.getData('application/json'));
        // Only a step of this same task can be reordered. A whole task, a step of another task or
        // a missing payload ends here, and the row does not get the drop either, since the event
        // has already been stopped.
        if (dragged?.subtaskId == null || !idEquals(dragged.taskId, task.id)) return;
        changes.reorderCalendarSubtasks(task.id, dragged.subtaskId, step.id);
      },
    };
  }
}
