import { parseStoredDate } from '../../utils/dateUtils';
import type { Task } from './task';

type Created = Pick<Task, 'createdAt'> & Partial<Pick<Task, 'id'>>;

/** When a record was created. Older records have no creation time, but their id is that time. */
export function getItemCreatedAt({ createdAt, id }: Created): string | number | undefined {
  if (parseStoredDate(createdAt)) return createdAt;
  return /^\d{13}$/.test(String(id)) ? Number(id) || undefined : undefined;
}

/**
 * When a task was created. A task that was cancelled or restored got a newer id then, so its id
 * does not count.
 */
export function getTaskDisplayCreatedAt(task: Task): string | number | undefined {
  const hasHistory =
    task.cancelledAt ||
    task.cancelledFrom ||
    task.previousTaskIds?.length ||
    task.lifecycleEvents?.length;
  return getItemCreatedAt(hasHistory ? { createdAt: task.createdAt } : task);
}
