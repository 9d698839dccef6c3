import { perObject } from './perObject';
import type { Task } from './task';

/** The mark is never stored: it tells where a task was found. */
export type ReferenceTask = Task & { referenceArchived?: true };

/**
 * The tasks that a reference may lead to, active ones first. Equal lists give the very same result,
 * so that whatever was read from its records stays known.
 */
export function withArchivedReferenceTasks(
  tasks: readonly Task[],
  archivedTasks: readonly Task[],
): readonly ReferenceTask[] {
  return joinTo(tasks)(archivedTasks);
}

const joinTo = perObject((tasks: readonly Task[]) => {
  const known = new Set(tasks.map(({ id }) => String(id)));
  return perObject((archivedTasks: readonly Task[]): readonly ReferenceTask[] => [
    ...tasks,
    ...archivedTasks.filter(({ id }) => !known.has(String(id))).map(markArchived),
  ]);
});

const markArchived = perObject(
  (task: Task): ReferenceTask => ({ ...task, referenceArchived: true }),
);
