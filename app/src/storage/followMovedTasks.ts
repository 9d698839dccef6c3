import type { Task } from '../records/task/task';
import { changeAtPath, findPath, followPath } from '../records/task/taskTree';
import { parseShared } from './parsedText';
import { type Notes, restoreChanges } from './storedChanges';
import { readText } from './storedText';
import { writeStorageList } from './writeStorageList';

const LISTS = ['nefo-tasks', 'nefo-archived-tasks', 'nefo-cancelled-tasks'];

/** All else may rightly be another thing where the task is now. */
const WORDS = ['text', 'subtasks', 'dueDate'];

/**
 * This window may move a task just when somebody has written into it in another one, and before it has
 * heard of that. The words follow the task to where it is now, by its id.
 */
export function followMovedTasks(missed: readonly [id: string, changes: Notes][]) {
  const written = missed
    .map(
      ([id, changes]) =>
        [id, new Map([...changes].filter(([name]) => WORDS.includes(name)))] as const,
    )
    .filter(([, changes]) => changes.size);
  if (!written.length) return;
  for (const key of LISTS) {
    const text = readText(key);
    const stored = text === null ? [] : (parseShared(key, text) as readonly Task[]);
    const tasks = written.reduce((tasks, change) => write(tasks, ...change), stored);
    if (tasks !== stored) writeStorageList(key, tasks);
  }
}

function write(tasks: readonly Task[], id: string, changes: Notes): readonly Task[] {
  const path = followPath(tasks, [id]) ?? findPath(tasks, id);
  let isComplete = true;
  const written = changeAtPath(tasks, path ?? [], new Date().toISOString(), (task) => {
    const changed = restoreChanges(task, changes);
    isComplete = changed === task;
    return changed;
  });
  return isComplete ? tasks : written;
}
