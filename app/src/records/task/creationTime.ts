import { parseStoredDate } from '../../utils/dateUtils';
import type { Task } from './task';

type Created = Pick<Task, 'createdAt'> & Partial<Pick<Task, 'id'>>;

/** Records without a creation time carry it in an id that was taken from the clock. */
export function getItemCreatedAt({ createdAt, id }: Created): string | number | undefined {
  if (parseStoredDate(createdAt)) return createdAt;
  return /^\d{13}$/.test(String(id)) ? Number(id) || undefined : undefined;
}

/** A task that was cancelled or restored has a newer id, which is no creation time. */
export function getTaskDisplayCreatedAt(task: Task): string | number | undefined {
  const hasHistory =
    task.cancelledAt ||
    task.cancelledFrom ||
    task.previousTaskIds?.length ||
    task.lifecycleEvents?.length;
  return getItemCreatedAt(hasHistory ? { createdAt: task.createdAt } : task);
}
