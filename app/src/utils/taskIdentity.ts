type Id = number | string;

type Identified = { id: Id; previousTaskIds?: string[] };
type Tree<Task> = { subtasks?: readonly Task[] };

/** Ids are numbers or texts, and 17 and "17" are the same id. */
export function idEquals(a: Id | null | undefined, b: Id | null | undefined): boolean {
  if (a == null || b == null) return false;
  // Long lists are searched with this, and converting numbers to texts is slow.
  return typeof a === typeof b ? a === b : String(a) === String(b);
}

/** The present id of a task and all former ones. */
export function taskIdentityKeys({ id, previousTaskIds }: Identified): string[] {
  // Long lists are searched with this, and hardly any task has a former id.
  if (!Array.isArray(previousTaskIds)) return id == null ? [] : [String(id)];
  return [...new Set([id, ...previousTaskIds].filter((key) => key != null).map(String))];
}

export function taskWithPreviousId<Task extends Identified>(task: Task, id: Id): Task {
  const former = [...(task.previousTaskIds ?? []), task.id].map(String);
  return { ...task, id, previousTaskIds: [...new Set(former)] };
}

/** Finds a task by its present id or else by a former one. */
export function findTaskByReference<Task extends Identified>(
  tasks: readonly Task[],
  id: Id,
): Task | undefined {
  return (
    tasks.find((task) => idEquals(task.id, id)) ??
    tasks.find((task) => taskIdentityKeys(task).includes(String(id)))
  );
}

export function findTaskInTreeByReference<Task extends Identified & Tree<Task>>(
  tasks: readonly Task[],
  id: Id,
): Task | undefined {
  return findTaskByReference(flattenTasks(tasks), id);
}

/** Lists each task, followed by its sub-tasks. Damaged entries are left out. */
export function flattenTasks<Task extends Tree<Task>>(tasks: readonly Task[] | undefined): Task[] {
  const flat: Task[] = [];
  collect(tasks);
  return flat;

  function collect(list: readonly Task[] | undefined) {
    if (!Array.isArray(list)) return;
    for (const task of list) {
      if (!task || typeof task !== 'object') continue;
      flat.push(task);
      collect(task.subtasks);
    }
  }
}
