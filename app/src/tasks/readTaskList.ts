import type { Task, TaskListKey } from '../records/task/task';
import { parseShared } from '../storage/parsedText';
import { readText } from '../storage/storedText';

/** As it is stored at this moment. */
export function readTaskList(key: TaskListKey): readonly Task[] {
  const text = readText(key);
  try {
    return text === null ? [] : (parseShared(key, text) as readonly Task[]);
  } catch (error) {
    console.warn('Error reading stored tasks', error);
    return [];
  }
}
