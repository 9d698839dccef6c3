import type { Task, TaskId } from '../records/task/task';
import type { SetTaskList } from './changeTaskList';

/** Gives the id of a new task, and the ids that further new tasks must not get. */
export type AllocateId = (tasks: readonly Task[]) => Allocated | { ok: false; reason?: string };

type Allocated = {
  ok: true;
  id: TaskId;
  boardItemIds?: TaskId[];
  reservedCollections?: readonly (readonly Task[])[];
  reservedIds?: readonly TaskId[];
};

export type InsertTasks = (
  stored: readonly Task[],
  allocated: Allocated,
) => Answer & { tasks?: readonly Task[] };

type Answer = { ok: true; id: string; ids?: string[] } | { ok: false; reason: string };

/** Adds tasks to the stored list. The caller chooses the id when it sees this list. */
export function insertAllocated(
  update: SetTaskList,
  text: string,
  allocate: AllocateId,
  insert: InsertTasks,
): Answer {
  if (typeof text !== 'string' || !text.trim() || typeof allocate !== 'function') {
    return refuse('invalid');
  }
  let answer: Answer = refuse('save_failed');
  const isSaved = update((stored) => {
    const { tasks = stored, ...result } = tryInsert(stored);
    answer = result;
    return tasks;
  });
  return isSaved ? answer : refuse('save_failed');

  function tryInsert(stored: readonly Task[]): ReturnType<InsertTasks> {
    if (!Array.isArray(stored)) return refuse('save_failed');
    const allocated = allocate(stored);
    if (!allocated.ok) return refuse(allocated.reason ?? 'save_failed');
    return String(allocated.id ?? '') ? insert(stored, allocated) : refuse('invalid');
  }
}

const refuse = (reason: string) => ({ ok: false, reason }) as const;
