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
  return joinLists(withArchivedReferenceTasks(active, archived), cancelled);
}

export function withArchivedReferenceTasks(
  tasks: readonly Task[],
  archivedTasks: readonly Task[],
): readonly ReferenceTask[] {
  return withArchived(tasks)(archivedTasks);
}

/** Equal lists give the very same result. */
export const joinLists = (first: readonly Task[], second: readonly Task[]): readonly Task[] =>
  joinTo(first)(second);

/** A change leaves the long ones of joined lists as they are, and so what was read out of them. */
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

/** The archive is the longest list, and hardly ever the one that changes. */
const readArchive = perObject((archivedTasks: readonly Task[]) => ({
  // Both as texts and as numbers, since thousands of numbers are slow to turn into texts.
  ids: new Set<TaskId>(archivedTasks.flatMap(({ id }) => [String(id), Number(id)])),
  marked: archivedTasks.map(markArchived),
}));

const markArchived = perObject(
  (task: Task): ReferenceTask => ({ ...task, referenceArchived: true }),
);
