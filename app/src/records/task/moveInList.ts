import { moveTo } from '../moveTo';
import type { Task, TaskId, TaskPartition } from './task';
import { getTasksInPartition } from './taskPartition';
import { renumberOrder } from './taskTree';

/**
 * Moves a task to another one's place on its page. The tasks of other pages keep their places.
 * Null when one of the two is not there any more.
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
  // A merge would take a later edit of an older record for the time of its last move.
  return renumberOrder(arranged, now).map((task) =>
    task.orderUpdatedAt || !task.updatedAt ? task : { ...task, orderUpdatedAt: task.updatedAt },
  );
}

export function moveSubtask(task: Task, id: TaskId, targetId: TaskId, now: string): Task {
  const moved = moveTo(task.subtasks ?? [], id, targetId);
  return moved ? { ...task, subtasks: renumberOrder(moved, now) } : task;
}
