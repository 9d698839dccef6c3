import type { Task, TaskListKey } from '../records/task/task';
import { parseShared } from '../storage/parsedText';
import { readText } from '../storage/storedText';

/** Reads a list as it is stored at this moment. A list that cannot be read counts as empty. */
export function readTaskList(key: TaskListKey): readonly Task[] {
  const text = readText(key);
  try {
    return text === null ? [] : (parseShared(key, text) as readonly Task[]);
  } catch (error) {
    console.warn('Error reading stored tasks', error);
    return [];
  }
}
