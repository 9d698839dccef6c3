import { perObject } from '../perObject';
import type { Task, TaskId } from '../task/task';

/** The mark is never stored: it tells where a task was found. */
export type ReferenceTask = Task & { referenceArchived?: true };

/**
 * All tasks that a link may lead to, active ones first. Equal lists give the very same result, so
 * that screens which hold the lists on their own still search them through only once.
 */
export function joinReferenceTasks(
  active: readonly Task[],
  archived: readonly Task[],
  cancelled: readonly Task[],
): readonly ReferenceTask[] {
  return withCancelled(withArchivedReferenceTasks(active, archived))(cancelled);
}

export function withArchivedReferenceTasks(
  tasks: readonly Task[],
  archivedTasks: readonly Task[],
): readonly ReferenceTask[] {
  return withArchived(tasks)(archivedTasks);
}

const withCancelled = perObject((tasks: readonly ReferenceTask[]) =>
  perObject((cancelled: readonly Task[]): readonly ReferenceTask[] => [...tasks, ...cancelled]),
);

const withArchived = perObject((tasks: readonly Task[]) =>
  perObject((archivedTasks: readonly Task[]): readonly ReferenceTask[] => {
    const { ids, marked } = readArchive(archivedTasks);
    const shared = new Set(tasks.filter(({ id }) => ids.has(id)).map(({ id }) => String(id)));
    const others = shared.size ? marked.filter(({ id }) => !shared.has(String(id))) : marked;
    return [...tasks, ...others];
  }),
);

/** The archive is the longest list, and hardly ever the one that changes. */
const readArchive = perObject((archivedTasks: readonly Task[]) => ({
  // Both as texts and as numbers, since thousands of numbers are slow to turn into texts.
  ids: new Set<TaskId>(archivedTasks.flatMap(({ id }) => [String(id), Number(id)])),
  marked: archivedTasks.map(markArchived),
}));

const markArchived = perObject(
  (task: Task): ReferenceTask => ({ ...task, referenceArchived: true }),
);
