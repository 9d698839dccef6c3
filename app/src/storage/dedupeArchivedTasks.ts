import type { Task, TaskId } from '../records/task/task';
import { idEquals } from '../utils/taskIdentity';
import { toTime } from '../utils/toTime';

type Tasks = readonly Task[];

/**
 * Merges the copies of one finished task that older versions left in the archive: they share its id,
 * or carry it with a fraction. The same text under another id is another task.
 */
export function dedupeArchivedTasks(tasks: Tasks): { tasks: Tasks; removedIds: TaskId[] } {
  if (!Array.isArray(tasks)) return { tasks: [], removedIds: [] };
  const merged = new Map<Task, Task | null>();
  const removedIds = new Set<TaskId>();
  for (const sameId of findCopies(tasks.filter(isFinished), wholeId)) {
    for (const copies of findCopies(sameId, contentKey)) {
      const [keeper] = copies.toSorted(compareCopies) as [Task];
      for (const copy of copies) {
        merged.set(copy, copy === keeper ? mergeDuplicateTaskFields(keeper, copies) : null);
        if (copy.id != null && !idEquals(copy.id, keeper.id)) removedIds.add(copy.id);
      }
    }
  }
  if (!merged.size) return { tasks, removedIds: [] };
  const left = tasks.flatMap((task) => (merged.has(task) ? (merged.get(task) ?? []) : task));
  const leftIds = new Set(left.map(({ id }) => String(id)));
  // Another task may have the id of a copy, and must not count as deleted with it.
  return { tasks: left, removedIds: [...removedIds].filter((id) => !leftIds.has(String(id))) };
}

/** Adds what the kept task lacks from its copies, and takes the latest of their times. */
export function mergeDuplicateTaskFields(keeper: Task, copies: Tasks): Task {
  const merged = new Map<string, unknown>(Object.entries(keeper));
  for (const [field, value] of copies.flatMap((copy) => Object.entries(copy))) {
    if (field !== 'id' && isBetter(field, value, merged.get(field))) merged.set(field, value);
  }
  return Object.fromEntries(merged) as Task;
}

function isBetter(field: string, value: unknown, kept: unknown): boolean {
  if (isBlank(value)) return false;
  if (TIMES.has(field)) return toTime(value) > toTime(kept);
  if (Array.isArray(value)) return !Array.isArray(kept) || !kept.length;
  return isBlank(kept) || (field === 'liked' && value === true);
}

const TIMES = new Set(['updatedAt', 'completedAt', 'archivedAt']);

function isFinished(task: Task): boolean {
  // A task that the user merged into another one stays in the archive as a trace of that.
  const isTrace = task?.mergedInto && task.mergeOperationId;
  return Boolean(task?.done || task?.archivedAt || task?.completedAt) && !isTrace;
}

function findCopies(tasks: Tasks, key: (task: Task) => string): Task[][] {
  const groups = new Map<string, Task[]>();
  for (const task of tasks) {
    const name = key(task);
    groups.set(name, [...(groups.get(name) ?? []), task]);
  }
  return [...groups.values()].filter((group) => group.length > 1);
}

const wholeId = ({ id }: Task) => String(isFractional(id) ? Math.floor(Number(id)) : id);

function contentKey({ text, dueDate, subtasks }: Task): string {
  const content = (task: Pick<Task, 'text' | 'dueDate'>) => ({
    text: String(task.text ?? '')
      .trim()
      .replace(/\s+/g, ' '),
    dueDate: task.dueDate || null,
  });
  const steps = (subtasks ?? [])
    .filter(Boolean)
    .map((step) => JSON.stringify({ ...content(step), done: Boolean(step.done) }));
  return JSON.stringify([content({ text, dueDate }), steps.sort()]);
}

function compareCopies(a: Task, b: Task): number {
  return (
    Number(hasSoundId(b)) - Number(hasSoundId(a)) ||
    countFields(b) - countFields(a) ||
    latestTime(b) - latestTime(a) ||
    (String(a.id) < String(b.id) ? -1 : 1)
  );
}

const hasSoundId = ({ id }: Task) => id != null && !isFractional(id);
const isFractional = (id: unknown) => typeof id === 'number' && !Number.isInteger(id);
const latestTime = ({ updatedAt, completedAt, archivedAt }: Task) =>
  Math.max(...[updatedAt, completedAt, archivedAt].map(toTime));

const countFields = (task: Task) =>
  Object.values(task).filter((value) => !isBlank(value) && !(Array.isArray(value) && !value.length))
    .length;
const isBlank = (value: unknown) => value == null || value === '';
