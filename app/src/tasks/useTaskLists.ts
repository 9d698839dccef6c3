import { useEffect, useMemo } from 'react';
import { useIdleImport } from '../services/useIdleImport';
import { whenIdle } from '../services/whenIdle';
import type { TaskLists } from './taskLists';
import { useTaskList } from './useTaskList';

/** The stored lists, for a screen that hands them to its modules. */
export function useTaskLists(): TaskLists {
  const [tasks, setTasks] = useTaskList('nefo-tasks');
  const [archivedTasks, setArchivedTasks] = useTaskList('nefo-archived-tasks');
  const [cancelledTasks, setCancelledTasks] = useTaskList('nefo-cancelled-tasks');

  // Searching a long archive must not hold up the first screen.
  const cleanup = useIdleImport(() => import('../storage/runArchivedDuplicateCleanup'));
  useEffect(() => {
    if (!cleanup) return;
    whenIdle(() => cleanup.runArchivedDuplicateCleanup({ archivedTasks, setArchivedTasks }));
  }, [cleanup, archivedTasks, setArchivedTasks]);

  // Modules get it through a context, and render again with every new one.
  return useMemo(
    () => ({ tasks, setTasks, archivedTasks, setArchivedTasks, cancelledTasks, setCancelledTasks }),
    [tasks, setTasks, archivedTasks, setArchivedTasks, cancelledTasks, setCancelledTasks],
  );
}
