import { useEffect, useMemo } from 'react';
import { useAsyncStickyState } from '../hooks/useAsyncStickyState';
import { asTaskList, type Task, type TaskListKey } from '../records/task/task';

/** One of the three stored lists. An empty entry would stop every later change of it, so it goes first. */
export function useTaskList(key: TaskListKey) {
  const [stored, update] = useAsyncStickyState<readonly Task[]>([], key);
  const tasks = useMemo(() => asTaskList(stored), [stored]);

  const isDamaged = Array.isArray(stored) && tasks !== stored;
  useEffect(() => {
    if (isDamaged) update(asTaskList);
  }, [isDamaged, update]);

  return [tasks, update] as const;
}
