import { stampAfter } from '../../utils/stampAfter';
import { flattenTasks, taskIdentityKeys } from '../../utils/taskIdentity';
import { toTime } from '../../utils/toTime';
import { HOME, hasEdits, noteEdits, withEditTimes } from '../editTimes';
import type { Task } from './task';

/** The time of a task in another list: later than its mark of deletion in the one that it left. */
export const stampMove = ({ updatedAt }: Task, now: string): string =>
  stampAfter(stampAfter(updatedAt, now), now);

/** Where a task or step that came from elsewhere stood before. */
export type FindFormer = (task: Task) => Task | undefined;

/**
 * The changed list, in which no task or step is older than it was before. A drag gives many of them another
 * place, but that is no edit, and must not win over one of another device. With `findFormer`, each record
 * notes which of its fields were changed.
 */
export function followStamps(
  known: readonly Task[],
  next: readonly Task[],
  findFormer?: FindFormer,
): readonly Task[] {
  if (next === known) return next;
  const findKnown = createFinder(() => flattenTasks(known));
  return followList(known, next, findFormer && ((task) => findKnown(task) ?? findFormer(task)));
}

function followList(
  known: readonly Task[],
  next: readonly Task[],
  findFormer?: FindFormer,
  parent?: Task,
): readonly Task[] {
  const kept = new Set(next);
  const left = known.filter((task) => !kept.has(task));
  const former = new Map(left.map((task) => [task.id, task]));
  const same = new Set(known);
  const stamped = next.map((task) => {
    if (same.has(task)) return task;
    const before = former.get(task.id);
    return before ? followStamp(before, task, findFormer) : noteArrival(task, findFormer, parent);
  });
  return stamped.some((task, index) => task !== next[index]) ? stamped : next;
}

function followStamp(before: Task, task: Task, findFormer?: FindFormer): Task {
  const { subtasks = [], updatedAt, orderUpdatedAt } = task;
  const formerSteps = before.subtasks ?? [];
  const follow = (known: string | undefined, now: string | undefined) =>
    now && now !== known ? stampAfter(known, now) : now;
  const latest = formerSteps.reduce<string | undefined>(
    (last, step) => ((step.updatedAt ?? '') > (last ?? '') ? step.updatedAt : last),
    before.updatedAt,
  );
  const isEdited = updatedAt !== before.updatedAt && !isOnlyMoved(before, task);
  const times = {
    updatedAt: isEdited ? follow(latest, updatedAt) : before.updatedAt,
    orderUpdatedAt: follow(before.orderUpdatedAt, orderUpdatedAt),
  };
  const steps = followList(formerSteps, subtasks, findFormer, before);
  const isSame =
    times.updatedAt === updatedAt && times.orderUpdatedAt === orderUpdatedAt && steps === subtasks;
  const stamped = isSame ? task : { ...task, ...times, ...(task.subtasks && { subtasks: steps }) };
  if (!findFormer) return stamped;
  const isSameMoment = stamped.updatedAt === before.updatedAt && hasEdits(before, stamped);
  const next = isSameMoment ? new Date(toTime(before.updatedAt) + 1).toISOString() : undefined;
  return noteEdits(before, next ? { ...stamped, updatedAt: next } : stamped);
}

/**
 * A task that moved keeps the times of its fields, and a copy of one gets none of them. A step has to be
 * newer than all that is known of its task, or a merge would take it for a deleted one.
 */
function noteArrival(arrived: Task, findFormer?: FindFormer, parent?: Task): Task {
  const { updatedAt } = arrived;
  const before = findFormer?.(arrived);
  const since =
    updatedAt && stampAfter(parent?.updatedAt, stampAfter(before?.updatedAt, updatedAt));
  const task = since === updatedAt ? arrived : { ...arrived, updatedAt: since };
  if (before) return noteEdits(before, task, [HOME]);
  return findFormer && task._edits ? withEditTimes(task, toTime(task.updatedAt), new Map()) : task;
}

/** Finds a task by any id that it has had. The tasks are listed only when one is wanted. */
export function createFinder(listTasks: () => readonly Task[]): FindFormer {
  let byId: Map<string, Task> | undefined;
  return (task) => {
    byId ??= new Map(listTasks().map((known) => [String(known.id), known]));
    for (const id of taskIdentityKeys(task)) {
      const known = byId.get(id);
      if (known) return known;
    }
    return undefined;
  };
}

const PLACE: string[] = ['order', 'orderUpdatedAt', 'updatedAt'] satisfies (keyof Task)[];

function isOnlyMoved(before: Task, task: Task): boolean {
  const fields = Object.keys({ ...before, ...task }) as (keyof Task)[];
  const changed = fields.filter((field) => before[field] !== task[field]);
  return changed.includes('order') && changed.every((field) => PLACE.includes(field));
}
