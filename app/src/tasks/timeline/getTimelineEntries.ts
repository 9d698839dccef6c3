/*
 * Collects the moments of a task into one flat list: creation, completion, lifecycle events and
 * the due dates of sub-tasks at any depth. They are gathered first with their stored values, which
 * may be missing, and then parsed in one place, where those without a readable date drop out. The
 * result is not sorted by time.
 */
import type { TFunction } from 'i18next';
import { getTaskLabel } from '../../records/reference/getTaskLabel';
import { getTaskDisplayCreatedAt } from '../../records/task/creationTime';
import { asTaskList, type LifecycleEvent, type Task } from '../../records/task/task';
import { getLifecycleEvents } from '../../records/task/taskLifecycle';
import { parseStoredDate } from '../../utils/dateUtils';

export type TimelineEntry = {
  id: string;
  /** Missing for the due date of a sub-task. */
  type?: 'created' | 'completed' | LifecycleEvent['type'];
  /** The time as it is stored. */
  value: string | number;
  label: string;
  date: Date;
  /** Local calendar days since the epoch. */
  day: number;
};

/** All dated events of a task, and the due dates of its sub-tasks. */
export function getTimelineEntries(task: Task, t: TFunction): TimelineEntry[] {
  const events = getLifecycleEvents(task).map(({ id, type, at }, index) => ({
    id: id || `event:${index}`,
    type,
    value: at,
    label: t(type === 'cancelled' ? 'brainDump.cancelled' : 'brainDump.restoreTask'),
  }));
  const entries: Moment[] = [
    {
      id: 'created',
      type: 'created',
      value: getTaskDisplayCreatedAt(task),
      label: t('pasteBoard.links.referenceCreatedAt'),
    },
    {
      id: 'completed',
      type: 'completed',
      value: task.completedAt,
      label: t('pasteBoard.links.referenceCompletedAt'),
    },
    ...events,
    ...getDueDates(task, 'task:'),
  ];
  return entries.flatMap((entry) => {
    const date = parseStoredDate(entry.value);
    return date && entry.value ? { ...entry, value: entry.value, date, day: dayNumber(date) } : [];
  });
}

type Moment = Omit<TimelineEntry, 'value' | 'date' | 'day'> & {
  value: TimelineEntry['value'] | null | undefined;
};

/**
 * The id holds the whole path, such as `task:2/3`, so equal ids below different parents stay
 * distinct. A sub-task without a date still passes on those of its own sub-tasks.
 */
function getDueDates(task: Task, path: string): Moment[] {
  return asTaskList(task.subtasks).flatMap((subtask, index) => {
    const id = `${path}${subtask.id ?? index}`;
    const own = { id, value: subtask.dueDate, label: getTaskLabel(subtask) };
    return [own, ...getDueDates(subtask, `${id}/`)];
  });
}

/**
 * Local date parts are read as UTC, where each day has 24 hours. The result is a whole number, and
 * neighbouring days differ by exactly 1 even when the clocks change.
 */
function dayNumber(date: Date): number {
  return Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / 86_400_000;
}
