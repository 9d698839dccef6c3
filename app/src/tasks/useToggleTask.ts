import { useCallback, useLayoutEffect, useRef } from 'react';
import type { Task, TaskId } from '../records/task/task';
import { changeAtPath, followPath, toggleTaskDone } from '../records/task/taskTree';
import type { SoundName } from '../services/sounds';
import type { SetTaskList } from './changeTaskList';

/** The place of a task or step, and whether and when it was done before its tick was changed. */
export type Tick = Pick<Task, 'done' | 'completedAt'> & { path: readonly TaskId[] };

/**
 * Ticks a task of the shown list, also by a former id. The function stays the same while the list
 * changes. It changes the stored task, which another window may have ticked since it was shown here.
 */
export function useToggleTask(
  tasks: readonly Task[],
  update: SetTaskList,
  playSound: (name: SoundName) => void,
  onToggled?: (tick: Tick) => void,
) {
  const shown = useRef(tasks);
  useLayoutEffect(() => {
    shown.current = tasks;
  }, [tasks]);

  return useCallback(
    (id: TaskId, path: readonly TaskId[] = []): boolean => {
      const place = followPath(shown.current, [id, ...path]);
      if (!place) return false;
      const now = new Date().toISOString();
      let former: Task | undefined;
      const saved = update((stored) =>
        changeAtPath(stored, place, now, (task) => {
          former = task;
          return toggleTaskDone(task, now);
        }),
      );
      if (!saved || !former) return false;
      const { done, completedAt } = former;
      playSound(path.length ? 'click' : done === true ? 'deduct' : 'success');
      onToggled?.({ path: place, done, completedAt });
      return true;
    },
    [update, playSound, onToggled],
  );
}
