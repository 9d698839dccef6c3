import { useCallback, useEffect } from 'react';
import { useAsyncStickyState } from '../hooks/useAsyncStickyState';
import { hasGaps } from '../records/read/readList';
import { followStamps } from '../records/task/followStamps';
import type { Task, TaskListKey } from '../records/task/task';
import type { SetTaskList } from './changeTaskList';

/** One of the three stored lists. Other programs that read it stumble over empty entries, so they go. */
export function useTaskList(key: TaskListKey) {
  const [tasks, store] = useAsyncStickyState<readonly Task[]>([], key);
  const update: SetTaskList = useCallback(
    (change, options) => store((stored) => followStamps(stored, change(stored)), options),
    [store],
  );

  const isDamaged = hasGaps(tasks);
  useEffect(() => {
    if (isDamaged) update((stored) => [...stored]);
  }, [isDamaged, update]);

  return [tasks, update] as const;
}
