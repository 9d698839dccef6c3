import { useCallback, useLayoutEffect, useRef } from 'react';
import type { Task, TaskId } from '../records/task/task';
import { changeAtPath, followPath, toggleTaskDone } from '../records/task/taskTree';
import type { SoundName } from '../services/sounds';
import type { SetTaskList } from './changeTaskList';

/**
 * Ticks a task of the shown list, also by a former id. The function stays the same while the list
 * changes. It changes the stored task, which another window may have ticked since it was shown here.
 */
export function useToggleTask(
  tasks: readonly Task[],
  update: SetTaskList,
  playSound: (name: SoundName) => void,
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
      let sound: SoundName | undefined;
      const saved = update((stored) =>
        changeAtPath(stored, place, now, (task) => {
          sound = path.length ? 'click' : task.done === true ? 'deduct' : 'success';
          return toggleTaskDone(task, now);
        }),
      );
      if (!saved || !sound) return false;
      playSound(sound);
      return true;
    },
    [update, playSound],
  );
}
