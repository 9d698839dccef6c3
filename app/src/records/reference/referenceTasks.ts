import { perObject } from '../perObject';
import type { Task, TaskId } from '../task/task';

/** A task with a mark that says that it was found in the archive. The mark is never stored. */
export type ReferenceTask = Task & { referenceArchived?: true };

/**
 * All tasks to which a link can lead, beginning with the active ones. The same lists give the same
 * object, so that screens that join them separately share the index that is built for it.
 */
export function joinReferenceTasks(
  active: readonly Task[],
  archived: readonly Task[],
  cancelled: readonly Task[],
): readonly ReferenceTask[] {
  return joinLists(withArchivedReferenceTasks(active, archived), cancelled);
}

export function withArchivedReferenceTasks(
  tasks: readonly Task[],
  archivedTasks: readonly Task[],
): readonly ReferenceTask[] {
  return withArchived(tasks)(archivedTasks);
}

/** Joins two lists. The same lists give the same object. */
export const joinLists = (first: readonly Task[], second: readonly Task[]): readonly Task[] =>
  joinTo(first)(second);

/**
 * The lists from which this one was joined. What was read out of the unchanged ones is still valid
 * after a change.
 */
export const getJoinedLists = (tasks: readonly Task[]): readonly (readonly Task[])[] =>
  joinedLists.get(tasks) ?? [tasks];

const joinedLists = new WeakMap<object, readonly (readonly Task[])[]>();

const joinTo = perObject((first: readonly Task[]) =>
  perObject((second: readonly Task[]): readonly Task[] => {
    const joined = [...first, ...second];
    joinedLists.set(joined, [first, second].flatMap(getJoinedLists));
    return joined;
  }),
);

const withArchived = perObject((tasks: readonly Task[]) =>
  perObject((archivedTasks: readonly Task[]) => {
    const { ids, marked } = readArchive(archivedTasks);
    const shared = new Set(tasks.filter(({ id }) => ids.has(id)).map(({ id }) => String(id)));
    const others = shared.size ? marked.filter(({ id }) => !shared.has(String(id))) : marked;
    return joinLists(tasks, others);
  }),
);

/** Remembered for each archive, since it is the longest list and rarely changes. */
const readArchive = perObject((archivedTasks: readonly Task[]) => ({
  // Holds each id as a text and as a number, since turning thousands of numbers into texts would be
  // slow.
  ids: new Set<TaskId>(archivedTasks.flatMap(({ id }) => [String(id), Number(id)])),
  marked: archivedTasks.map(markArchived),
}));

const markArchived = perObject(
  (task: Task): ReferenceTask => ({ ...task, referenceArchived: true }),
);
