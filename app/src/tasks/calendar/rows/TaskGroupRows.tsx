import { memo } from 'react';
import type { TaskId } from '../../../records/task/task';
import { type CalendarItem, getCalendarItemKey } from '../calendarItems';
import type { CalendarChanges } from '../changes/useCalendarChanges';

export type TaskGroupId = 'day' | 'pending' | 'unassigned';

type TaskGroupRowsProps = {
  groupId: TaskGroupId;
  items: readonly CalendarItem[];
  /** The task whose row is open; for a sub-task it is the parent. */
  expandedId: TaskId | null;
  onExpand: (taskId: TaskId | null) => void;
  /** The selected day as `YYYY-MM-DD`. */
  selectedDay: string;
  changes: CalendarChanges;
};

/** The rows of one group beside the calendar. */
export const TaskGroupRows = memo(function TaskGroupRows({ items }: TaskGroupRowsProps) {
  return (
    <ul>
      {items.map((item) => (
        <li key={getCalendarItemKey(item)}>{item.text}</li>
      ))}
    </ul>
  );
});
