/*
 * Draws one task as a tilted note with a checkbox, its due date and its text, and passes a press
 * on the checkbox up as the id of the task.
 */
import { memo } from 'react';
import type { Task, TaskId } from '../../records/task/task';
import { Checkbox } from '../../ui/Checkbox';
import { DueDateBadge } from '../DueDateBadge';

/**
 * `onToggle` has to stay the same function between renders, or `memo` below saves nothing.
 */
type TaskRowProps = { task: Task; onToggle: (id: TaskId) => void };

/** Thousands of rows may be mounted: one renders again only when its own record changes. */
export const TaskRow = memo(function TaskRow({ task, onToggle }: TaskRowProps) {
  // Being done wins over the task's own colour, which is back once the task is unticked.
  const look = task.done ? 'bg-sunken text-muted line-through' : task.colorClass;
  return (
    <li
      style={{ rotate: `${(task.rotation ?? 0) / 5}deg` }}
      className={`flex items-start gap-3 rounded-note px-3 py-2.5 [contain-intrinsic-height:auto_44px] [content-visibility:auto] ${look}`}
    >
      <Checkbox
        variant="brainDump"
        checked={task.done}
        ariaLabel={task.text}
        onChange={() => onToggle(task.id)}
      />
      <span className="ph-no-capture min-w-0 whitespace-pre-wrap break-words">
        <DueDateBadge date={task.dueDate} position="before" />
        {task.text}
      </span>
    </li>
  );
});
