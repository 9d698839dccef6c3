import { useEffect, useEffectEvent, useMemo } from 'react';
import type { Task, TaskId, TaskPartition } from '../../../records/task/task';
import { findTaskOrFirst, getOpenTasksInPartition } from '../../../records/task/taskPartition';
import { idEquals } from '../../../utils/taskIdentity';
import { useSoloMode } from '../../useSoloMode';

type SoloFocusOptions = {
  tasks: readonly Task[];
  page: TaskPartition;
  expandedId: TaskId | null;
  isPreview: boolean;
};

/**
 * Solo focus shows one open task at a time. When this task is done or gone, another open one takes
 * its place.
 */
export function useSoloFocus({ tasks, page, expandedId, isPreview }: SoloFocusOptions) {
  const openTasks = useMemo(() => getOpenTasksInPartition(tasks, page), [tasks, page]);
  const { isSoloMode, focusedTaskId, setFocusedTaskId, toggleSoloMode } = useSoloMode({
    getInitialTaskId: () => expandedId ?? openTasks[0]?.id,
    preserveSelection: isPreview,
  });
  const focused = findTaskOrFirst(openTasks, focusedTaskId);
  const focusedId = focused?.id ?? null;

  // All windows share the focused task. Only the opening of a task here changes it, so that windows
  // with different open tasks do not change it in turns for ever.
  const follow = useEffectEvent((id: TaskId) => setFocusedTaskId(id));
  useEffect(() => {
    if (isSoloMode && expandedId !== null) follow(expandedId);
  }, [isSoloMode, expandedId]);

  const isLost = isSoloMode && expandedId === null && !idEquals(focusedId, focusedTaskId);
  useEffect(() => {
    if (isLost) setFocusedTaskId(focusedId);
  }, [isLost, focusedId, setFocusedTaskId]);

  return {
    isSoloMode,
    focused,
    openCount: openTasks.length,
    /** Counted from 1 among the page's open tasks. */
    soloIndex: focused ? openTasks.indexOf(focused) + 1 : 1,
    setFocusedTaskId,
    toggleSoloMode,
    focusFirst: () => setFocusedTaskId(openTasks[0]?.id ?? null),
    focusRandom() {
      const others = openTasks.filter((task) => task !== focused);
      setFocusedTaskId(others[Math.floor(Math.random() * others.length)]?.id ?? null);
    },
  };
}
