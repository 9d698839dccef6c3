import { getRandomStickyStyle } from './stickyStyle';
import type { Task } from './task';

/**
 * Creates a task whose id is the current time. Where two tasks may be created in the same
 * millisecond, pass a free id.
 */
export function createTaskRecord(
  text: string,
  fields: Partial<Task> = {},
  now = new Date().toISOString(),
): Task {
  return {
    text,
    done: false,
    subtasks: [],
    ...getRandomStickyStyle(true),
    updatedAt: now,
    orderUpdatedAt: now,
    ...fields,
    id: fields.id ?? Date.now(),
  };
}
