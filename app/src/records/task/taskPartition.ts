import { idEquals } from '../../utils/taskIdentity';
import type { Task, TaskId, TaskPartition } from './task';

/** The pages of the task list in the order in which they are drawn; `all` shows every task. */
export const BRAIN_DUMP_PARTITIONS = {
  primary: 'brain-dump-primary',
  all: 'all',
  secondary: 'brain-dump-secondary',
} satisfies Record<string, TaskPartition>;

export function getTaskPartition({ partition }: Task): TaskPartition {
  return partition === 'all' || partition === 'brain-dump-secondary'
    ? partition
    : 'brain-dump-primary';
}

export function getTasksInPartition(
  tasks: readonly Task[],
  partition: TaskPartition,
): readonly Task[] {
  return partition === 'all' ? tasks : tasks.filter((task) => getTaskPartition(task) === partition);
}

/** The open tasks of a page, or of all pages if this one has none. */
export function getOpenTasksInPartition(
  tasks: readonly Task[],
  partition: TaskPartition = 'all',
): Task[] {
  const open = tasks.filter((task) => task && task.done !== true);
  const here = open.filter((task) => getTaskPartition(task) === partition);
  return partition === 'all' || !here.length ? open : here;
}

export function findTaskOrFirst(
  tasks: readonly Task[],
  id: TaskId | null | undefined,
): Task | null {
  return tasks.find((task) => idEquals(task.id, id)) ?? tasks[0] ?? null;
}
