import { useLayoutEffect, useMemo, useRef } from 'react';
import type { Task } from '../records/task/task';
import type { SoundName } from '../services/sounds';
import type { TaskListSetters } from './createStoredTaskLists';
import { createTaskActions } from './createTaskActions';
import type { TaskLists } from './taskLists';

/** The lists may be passed too, but every action starts from the stored ones. */
type TaskActionOptions = Partial<TaskLists> &
  TaskListSetters & {
    playSound: (name: SoundName) => void;
    /** Called with a completed task as it was before. */
    onComplete?: (task: Task) => void;
  };

/**
 * The actions on tasks for screens outside of the task list. The functions stay the same while the
 * lists change.
 */
export function useTaskActions({
  setTasks,
  setArchivedTasks,
  setCancelledTasks,
  playSound,
  onComplete,
}: TaskActionOptions) {
  const latestOnComplete = useRef(onComplete);
  useLayoutEffect(() => {
    latestOnComplete.current = onComplete;
  }, [onComplete]);

  return useMemo(
    () =>
      createTaskActions({ setTasks, setArchivedTasks, setCancelledTasks }, playSound, (task) =>
        latestOnComplete.current?.(task),
      ),
    [setTasks, setArchivedTasks, setCancelledTasks, playSound],
  );
}
