import { useCallback, useEffect } from 'react';
import { useAsyncStickyState } from '../hooks/useAsyncStickyState';
import { hasGaps } from '../records/read/readList';
import type { Task, TaskListKey } from '../records/task/task';
import type { SetTaskList } from './changeTaskList';
import { stampEdits } from './stampEdits';

/**
 * One of the three stored lists. Empty entries are removed from the storage, because other programs
 * that read it could fail on them.
 */
export function useTaskList(key: TaskListKey) {
  const [tasks, store] = useAsyncStickyState<readonly Task[]>([], key);
  const update: SetTaskList = useCallback(
    (change, options) => store((stored) => stampEdits(key, stored, change(stored)), options),
    [key, store],
  );

  const isDamaged = hasGaps(tasks);
  useEffect(() => {
    if (isDamaged) update((stored) => [...stored]);
  }, [isDamaged, update]);

  return [tasks, update] as const;
}
