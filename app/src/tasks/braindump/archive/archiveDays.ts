import { perObject } from '../../../records/perObject';
import type { Task } from '../../../records/task/task';
import { dateOnlyFromDate, parseStoredDate } from '../../../utils/dateUtils';

export type ArchiveDay = {
  /** `YYYY-MM-DD`, or empty for the tasks that have no readable date. */
  day: string;
  tasks: readonly Task[];
  /** How many tasks stand before it. */
  before: number;
};

/** The newest days first, and what has no date at the end. */
export const groupByDay = perObject((tasks: readonly Task[]): readonly ArchiveDay[] => {
  const days: (ArchiveDay & { tasks: Task[] })[] = [];
  let midnight = Number.POSITIVE_INFINITY;
  const timed = tasks.map(readTime).sort((left, right) => right.time - left.time);
  for (const [before, { task, time }] of timed.entries()) {
    if (time < midnight) {
      const date = new Date(time);
      days.push({ day: dateOnlyFromDate(date), tasks: [], before });
      // Not a number without a date, and then all that follow belong here too.
      midnight = date.setHours(0, 0, 0, 0);
    }
    days.at(-1)?.tasks.push(task);
  }
  return days;
});

type TimedTask = { task: Task; time: number };

/** A task stands under the day that it was planned for, even if it was put away later. */
const readTime = perObject((task: Task): TimedTask => {
  const date =
    parseStoredDate(task.cancelledAt) ??
    parseStoredDate(task.dueDate) ??
    parseStoredDate(task.archivedAt);
  return { task, time: date ? date.getTime() : Number.NEGATIVE_INFINITY };
});
