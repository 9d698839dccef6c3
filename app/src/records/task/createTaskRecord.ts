import { getRandomStickyStyle } from './stickyStyle';
import type { Task } from './task';

/** Two records of one moment would share their id: where that may happen, pass a free one. */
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
