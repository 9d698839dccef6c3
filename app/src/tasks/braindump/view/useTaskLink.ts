import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { asTaskList, type Task, type TaskId } from '../../../records/task/task';
import { findTaskByReference, findTaskInTreeByReference } from '../../../utils/taskIdentity';
import type { TaskLists } from '../../taskLists';

type LinkedTask = {
  task: Task;
  state: 'active' | 'completed' | 'cancelled';
  /** Set if the link leads to this step of the task. */
  step?: Task;
};

type TaskLinkOptions = {
  lists: Pick<TaskLists, 'tasks' | 'archivedTasks' | 'cancelledTasks'>;
  previewTaskId: TaskId | null;
  onFound: (found: LinkedTask) => void;
};

/**
 * The task that the page's address or a preview asks for, or the task that has it as a step. A task
 * that does not exist yet is shown when it arrives, for example with the next synchronisation.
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
    const states = ['active', 'completed', 'cancelled'] as const;
    for (const state of states) {
      const task = findTaskByReference(lists[state], linkId);
      if (task) return { task, state };
    }
    for (const state of states) {
      for (const task of lists[state]) {
        // Lists show only a task's own steps, so that one stands for the steps that it holds.
        const step = asTaskList(task.subtasks).find((step) =>
          findTaskInTreeByReference([step], linkId),
        );
        if (step) return { task, state, step };
      }
    }
    return null;
  }, [linkId, tasks, archivedTasks, cancelledTasks]);

  const show = useEffectEvent((found: LinkedTask) => {
    // A link shows its task only once, so that the user can go elsewhere. A preview always follows
    // its task.
    if (!isPreview && shownId.current === linkId) return;
    shownId.current = linkId;
    onFound(found);
  });
  useEffect(() => {
    if (found) show(found);
  }, [found]);

  return {
    /** The id of the task that was found. It may be newer than the id that was asked for. */
    linkId: found ? String(found.task.id) : linkId,
    step: found?.step,
    isMissing: linkId !== null && !found,
    /** Keeps a preview at its task when the task gets a new id in another list. */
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
