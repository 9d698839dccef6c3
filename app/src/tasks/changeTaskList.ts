import type { Task } from '../records/task';

/** The `update` of a stored list; it answers false when nothing was stored. */
export type SetTaskList = (
  change: (stored: readonly Task[]) => readonly Task[],
  options?: { notifyError?: boolean },
) => boolean;

/** Asked before each step; writing is allowed without it. */
export type CanWrite = () => boolean;

export function mayWrite(canWrite?: CanWrite): boolean {
  try {
    return !canWrite || canWrite() === true;
  } catch {
    return false;
  }
}

/** Changes the list as it is stored now, unless `change` finds that it is not what it expects. */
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
