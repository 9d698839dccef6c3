import { getItemCreatedAt } from '../records/task/creationTime';
import { createFinder, followStamps } from '../records/task/followStamps';
import type { Task, TaskListKey } from '../records/task/task';
import { hasAccount } from '../storage/hasAccount';
import { toTime } from '../utils/toTime';
import { readTaskList } from './readTaskList';

const LISTS: TaskListKey[] = ['nefo-tasks', 'nefo-archived-tasks', 'nefo-cancelled-tasks'];

/** Every write of a list of tasks goes through here, so that no editor has to know how devices merge. */
export function stampEdits(
  key: TaskListKey,
  stored: readonly Task[],
  next: readonly Task[],
): readonly Task[] {
  // A task enters its new list before it leaves the other one.
  const findElsewhere = createFinder(() =>
    LISTS.filter((other) => other !== key).flatMap(readTaskList),
  );
  const findFormer = (task: Task) => (isNew(task) ? undefined : findElsewhere(task));
  return followStamps(stored, next, hasAccount() ? findFormer : undefined);
}

/** Reading the long archive for each new task would slow down the composer. */
const isNew = (task: Task) => Math.abs(Date.now() - toTime(getItemCreatedAt(task))) < 1000;
