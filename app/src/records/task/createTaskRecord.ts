import { getRandomStickyStyle } from './stickyStyle';
import type { Task } from './task';

/** Pass an id that is free in every list where one record may meet another of the same moment. */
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
