import { findSame, followStamps } from '../records/task/followStamps';
import type { Task, TaskListKey } from '../records/task/task';
import { hasAccount } from '../storage/hasAccount';
import { readTaskList } from './readTaskList';

const LISTS: TaskListKey[] = ['nefo-tasks', 'nefo-archived-tasks', 'nefo-cancelled-tasks'];

/** Every write of a list of tasks goes through here, so that no editor has to know how devices merge. */
export function stampEdits(
  key: TaskListKey,
  stored: readonly Task[],
  next: readonly Task[],
): readonly Task[] {
  return followStamps(stored, next, hasAccount() ? findElsewhere : undefined);

  /** A task enters its new list before it leaves the other one. */
  function findElsewhere(task: Task): Task | undefined {
    for (const other of LISTS) {
      const found = other !== key && findSame(readTaskList(other), task);
      if (found) return found;
    }
    return undefined;
  }
}
