import { useCallback } from 'react';
import type { TaskId } from '../records/task/task';
import { changeAtPath, toggleTaskDone } from '../records/task/taskTree';
import type { SoundName } from '../services/sounds';
import type { SetTaskList } from './changeTaskList';

/**
 * The function stays the same while the list changes, and ticks what is stored: another window may
 * have ticked the task since it was drawn here.
 */
export function useToggleTask(update: SetTaskList, playSound: (name: SoundName) => void) {
  return useCallback(
    (id: TaskId, path: readonly TaskId[] = []): boolean => {
      const now = new Date().toISOString();
      let sound: SoundName | undefined;
      const saved = update((stored) =>
        changeAtPath(stored, [id, ...path], now, (task) => {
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
