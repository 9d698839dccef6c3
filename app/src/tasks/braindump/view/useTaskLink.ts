import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import type { Task, TaskId } from '../../../records/task/task';
import { findTaskByReference } from '../../../utils/taskIdentity';
import type { TaskLists } from '../../taskLists';

export type LinkedTask = { task: Task; state: 'active' | 'completed' | 'cancelled' };

type TaskLinkOptions = {
  lists: Pick<TaskLists, 'tasks' | 'archivedTasks' | 'cancelledTasks'>;
  previewTaskId: TaskId | null;
  onFound: (found: LinkedTask) => void;
};

/**
 * The one task that the page's address or a preview asks for. A task that is not there yet is shown
 * when it arrives, for example with the next synchronisation.
 */
export function useTaskLink({
  lists: { tasks, archivedTasks, cancelledTasks },
  previewTaskId,
  onFound,
}: TaskLinkOptions) {
  const isPreview = previewTaskId !== null;
  const [linkId, setLinkId] = useState(() =>
    isPreview ? String(previewTaskId) : new URLSearchParams(location.search).get('task'),
  );
  const shownId = useRef<string>(null);

  const found = useMemo((): LinkedTask | null => {
    if (linkId === null) return null;
    const lists = { active: tasks, completed: archivedTasks, cancelled: cancelledTasks };
    for (const state of ['active', 'completed', 'cancelled'] as const) {
      const task = findTaskByReference(lists[state], linkId);
      if (task) return { task, state };
    }
    return null;
  }, [linkId, tasks, archivedTasks, cancelledTasks]);

  const show = useEffectEvent((found: LinkedTask) => {
    const id = String(found.task.id);
    // Whoever followed a link once may then go elsewhere, while a preview stays with its task.
    if (!isPreview && shownId.current === id) return;
    shownId.current = id;
    setLinkId(id);
    onFound(found);
  });
  useEffect(() => {
    if (found) show(found);
  }, [found]);

  return {
    linkId,
    isMissing: linkId !== null && !found,
    /** A preview goes with its task into another list. */
    followTask: (id: TaskId) => {
      if (isPreview) setLinkId(String(id));
    },
    clearLink() {
      if (isPreview || linkId === null) return;
      const address = new URL(location.href);
      address.searchParams.delete('task');
      history.replaceState(history.state, '', address);
      setLinkId(null);
    },
  };
}
