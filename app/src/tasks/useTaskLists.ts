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

  // The search for duplicates in the long archive waits until the first screen is there.
  const cleanup = useIdleImport(() => import('../storage/runArchivedDuplicateCleanup'));
  useEffect(() => {
    if (!cleanup) return;
    whenIdle(() => cleanup.runArchivedDuplicateCleanup({ archivedTasks, setArchivedTasks }));
  }, [cleanup, archivedTasks, setArchivedTasks]);

  // Modules get this object through a context, and would render again with every new one.
  return useMemo(
    () => ({ tasks, setTasks, archivedTasks, setArchivedTasks, cancelledTasks, setCancelledTasks }),
    [tasks, setTasks, archivedTasks, setArchivedTasks, cancelledTasks, setCancelledTasks],
  );
}
