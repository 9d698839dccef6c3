import { perObject } from '../../../records/perObject';
import type { Task } from '../../../records/task/task';
import { dateOnlyFromDate, parseStoredDate } from '../../../utils/dateUtils';

export type ArchiveDay = {
  /** `YYYY-MM-DD`, or empty for the tasks that have no readable date. */
  day: string;
  tasks: readonly Task[];
  /** How many tasks the days before this one have. */
  before: number;
};

/** Groups tasks by day, the newest day first, and tasks without a date last. */
export const groupByDay = perObject((tasks: readonly Task[]): readonly ArchiveDay[] => {
  const days: (ArchiveDay & { tasks: Task[] })[] = [];
  let midnight = Number.POSITIVE_INFINITY;
  const timed = tasks.map(readTime).sort((left, right) => right.time - left.time);
  for (const [before, { task, time }] of timed.entries()) {
    if (time < midnight) {
      const date = new Date(time);
      days.push({ day: dateOnlyFromDate(date), tasks: [], before });
      // Without a date, this is NaN. No task is earlier than that, so all that follow join this group.
      midnight = date.setHours(0, 0, 0, 0);
    }
    days.at(-1)?.tasks.push(task);
  }
  return days;
});

type TimedTask = { task: Task; time: number };

/**
 * The time that decides under which day a task stands: when it was cancelled, else when it was due,
 * else when it was archived.
 */
const readTime = perObject((task: Task): TimedTask => {
  const date =
    parseStoredDate(task.cancelledAt) ??
    parseStoredDate(task.dueDate) ??
    parseStoredDate(task.archivedAt);
  return { task, time: date ? date.getTime() : Number.NEGATIVE_INFINITY };
});
