import type { Task } from '../../../records/task/task';
import { dateOnlyFromDate, parseStoredDate } from '../../../utils/dateUtils';

/** The time of day to show beside a task: when it is due, else when it was done on its due day. */
export function getTaskTimeLabel(task: Task, state: 'completed' | 'cancelled'): string {
  if (state === 'cancelled') return clockTime(task.cancelledAt);
  const { dueDate, completedAt } = task;
  return (
    clockTime(dueDate) ||
    (!dueDate || isSameDay(dueDate, completedAt) ? clockTime(completedAt) : '')
  );
}

/** The time of day of a stored date, or an empty text if the date is a whole day. */
function clockTime(value: unknown): string {
  if (typeof value !== 'string' || !/\d[T ]\d\d:\d\d/.test(value)) return '';
  return parseStoredDate(value)?.toTimeString().slice(0, 5) ?? '';
}

function isSameDay(left: unknown, right: unknown): boolean {
  return dateOnlyFromDate(parseStoredDate(left)) === dateOnlyFromDate(parseStoredDate(right));
}
