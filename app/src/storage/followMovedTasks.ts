import type { Task } from '../records/task/task';
import { changeAtPath, findPath, followPath } from '../records/task/taskTree';
import { parseShared } from './parsedText';
import { type Notes, restoreChanges } from './storedChanges';
import { readText } from './storedText';
import { writeStorageList } from './writeStorageList';

const LISTS = ['nefo-tasks', 'nefo-archived-tasks', 'nefo-cancelled-tasks'];

/**
 * Only these fields are carried along: `done`, for instance, may rightly differ in the
 * list to which the task was moved.
 */
const WORDS = ['text', 'subtasks', 'dueDate'];

/**
 * This window may move a task, say to the archive, before it hears what another window has just written into
 * it. These words are written into the task where it stands now.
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
