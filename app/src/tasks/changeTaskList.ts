import type { Task } from '../records/task/task';
import { isSameRecord } from '../records/task/taskTree';
import { idEquals } from '../utils/taskIdentity';

/** The `update` of a stored list; it answers false when nothing was stored. */
export type SetTaskList = (
  change: (stored: readonly Task[]) => readonly Task[],
  options?: { notifyError?: boolean },
) => boolean;

/** Asked before each step whether it may write. If it is missing, every step may. */
export type CanWrite = () => boolean;

export function mayWrite(canWrite?: CanWrite): boolean {
  try {
    return !canWrite || canWrite() === true;
  } catch {
    return false;
  }
}

/**
 * Changes the list as it is stored now. `change` answers null if the list is not as expected; then
 * it stays as it is.
 */
export function changeTaskList(
  setList: SetTaskList,
  canWrite: CanWrite | undefined,
  change: (stored: readonly Task[]) => readonly Task[] | null,
): 'saved' | 'refused' | 'failed' {
  let isRefused = false;
  const isSaved = setList((stored) => {
    const changed = mayWrite(canWrite) && Array.isArray(stored) ? change(stored) : null;
    isRefused = !changed;
    return changed ?? stored;
  });
  if (isRefused) return 'refused';
  return isSaved ? 'saved' : 'failed';
}

/**
 * Checks that the list can be stored, and that no other window has changed the task since this one
 * read it. Answers the reason if not.
 */
export function findObstacle(
  setList: SetTaskList,
  canWrite: CanWrite | undefined,
  task: Task,
): 'conflict' | 'save_failed' | null {
  const found = changeTaskList(setList, canWrite, (stored) =>
    withoutTask(stored, task) ? stored : null,
  );
  if (found === 'saved') return null;
  return found === 'refused' ? 'conflict' : 'save_failed';
}

/** Null when the list no longer holds exactly this record. */
export function withoutTask(tasks: readonly Task[], task: Task): readonly Task[] | null {
  const [found, ...others] = tasks.filter(({ id }) => idEquals(id, task.id));
  return found && !others.length && isSameRecord(found, task)
    ? tasks.filter((stored) => stored !== found)
    : null;
}
