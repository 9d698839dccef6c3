import { perObject } from './perObject';
import type { Task } from './task';
import { type ReferenceTask, withArchivedReferenceTasks } from './withArchivedReferenceTasks';

/**
 * All tasks that a link may lead to. Equal lists give the very same result, so that screens which
 * hold the lists on their own still search them through only once.
 */
export function joinReferenceTasks(
  active: readonly Task[],
  archived: readonly Task[],
  cancelled: readonly Task[],
): readonly ReferenceTask[] {
  return joinTo(withArchivedReferenceTasks(active, archived))(cancelled);
}

const joinTo = perObject((tasks: readonly ReferenceTask[]) =>
  perObject((cancelled: readonly Task[]): readonly ReferenceTask[] => [...tasks, ...cancelled]),
);
