import { getItemCreatedAt } from '../records/task/creationTime';
import { createFinder, followStamps } from '../records/task/followStamps';
import type { Task, TaskListKey } from '../records/task/task';
import { hasAccount } from '../storage/hasAccount';
import { toTime } from '../utils/toTime';
import { readTaskList } from './readTaskList';

const LISTS: TaskListKey[] = ['nefo-tasks', 'nefo-archived-tasks', 'nefo-cancelled-tasks'];

/**
 * Notes what was changed in a list, which merges with other devices need. Every write of a task
 * list goes through here, so that no editor has to do this itself.
 */
export function stampEdits(
  key: TaskListKey,
  stored: readonly Task[],
  next: readonly Task[],
): readonly Task[] {
  // Finds the former record of a task that comes from another list. A task leaves that list only
  // after it has entered this one.
  const findElsewhere = createFinder(() =>
    LISTS.filter((other) => other !== key).flatMap(readTaskList),
  );
  const findFormer = (task: Task) => (isNew(task) ? undefined : findElsewhere(task));
  return followStamps(stored, next, hasAccount() ? findFormer : undefined);
}

/**
 * Whether a task was just created. Other lists are not searched for it, because reading the long
 * archive would slow down the composer.
 */
const isNew = (task: Task) => Math.abs(Date.now() - toTime(getItemCreatedAt(task))) < 1000;
