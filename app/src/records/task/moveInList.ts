import { moveTo } from '../moveTo';
import type { Task, TaskId, TaskPartition } from './task';
import { getTasksInPartition } from './taskPartition';
import { renumberOrder } from './taskTree';

/**
 * Moves a task to the place of another one on its page. The tasks of other pages keep their places.
 * Null if one of the two tasks is gone.
 */
export function moveOnPage(
  tasks: readonly Task[],
  page: TaskPartition,
  id: TaskId,
  targetId: TaskId,
  now: string,
): readonly Task[] | null {
  const shown = getTasksInPartition(tasks, page);
  const moved = moveTo(shown, id, targetId);
  if (!moved) return null;
  const isShown = new Set(shown);
  const next = moved.values();
  const arranged = tasks.map((task) => (isShown.has(task) ? (next.next().value ?? task) : task));
  // Older tasks have no `orderUpdatedAt`, and a merge uses their `updatedAt` instead. It is stored
  // here, so that a later edit does not pass for a later move.
  return renumberOrder(arranged, now).map((task) =>
    task.orderUpdatedAt || !task.updatedAt ? task : { ...task, orderUpdatedAt: task.updatedAt },
  );
}

export function moveSubtask(task: Task, id: TaskId, targetId: TaskId, now: string): Task {
  const moved = moveTo(task.subtasks ?? [], id, targetId);
  return moved ? { ...task, subtasks: renumberOrder(moved, now) } : task;
}
