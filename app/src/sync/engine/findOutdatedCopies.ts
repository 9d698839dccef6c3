import type { Task, TaskId } from '../../records/task/task';
import { toTime } from './toTime';

/**
 * A task that was put away on one device and changed on another stands in two lists. It belongs where
 * it was changed last; these are its other copies.
 */
export function findOutdatedCopies(lists: readonly (readonly Task[])[]): Set<Task> {
  const newest = new Map<TaskId, Task>();
  const outdated = new Set<Task>();
  for (const task of lists.flat()) {
    const known = newest.get(task.id);
    if (!known) newest.set(task.id, task);
    else if (isSameTask(known, task)) {
      const isNewer = toTime(task.updatedAt) > toTime(known.updatedAt);
      if (isNewer) newest.set(task.id, task);
      outdated.add(isNewer ? known : task);
    }
  }
  return outdated;
}

/** Older versions gave one id to several tasks. */
function isSameTask(one: Task, other: Task): boolean {
  const createdAt = toTime(one.createdAt);
  return createdAt > 0 && createdAt === toTime(other.createdAt);
}
