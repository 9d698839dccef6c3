import { type RefObject, useMemo } from 'react';
import type { Task } from '../records/task/task';
import { findTaskInTreeByReference, idEquals } from '../utils/taskIdentity';
import { useKeptView } from '../writing/useKeptView';
import { findWrittenRow } from './pieces/findWrittenRow';

/**
 * The lists for a module to show, with the task in which the user is writing there even if another window has moved or
 * deleted it. It shows its texts as they are stored now.
 */
export function useKeptTasks<Lists extends (readonly Task[])[]>(
  module: RefObject<Element | null>,
  ...lists: Lists
): Lists {
  // biome-ignore lint/correctness/useExhaustiveDependencies: the lists are the dependencies.
  const stored = useMemo(() => lists, lists);
  const findNow = (task: Task) => findTaskInTreeByReference<Task>(lists.flat(), task.id) ?? task;
  return useKeptView(stored, (before) => {
    const row = findWrittenRow();
    if (!row || !module.current?.contains(row)) return stored;
    const isWritten = ({ id }: Task) => idEquals(id, row.dataset.recordId);
    return stored.map((tasks, index) => {
      const shown = before[index] ?? [];
      const place = shown.findIndex(isWritten);
      const task = shown[place];
      if (!task) return tasks;
      const { partition } = task;
      const now = tasks.find(isWritten);
      if (now) {
        // In another zone, it would be out of sight.
        const isMoved = now.partition !== partition;
        return isMoved ? tasks.with(tasks.indexOf(now), { ...now, partition }) : tasks;
      }
      const { text, dueDate, subtasks } = findNow(task);
      return tasks.toSpliced(place, 0, { ...task, text, dueDate, subtasks });
    }) as Lists;
  });
}
