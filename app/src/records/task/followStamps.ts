import { stampAfter } from '../../utils/stampAfter';
import type { Task } from './task';

/** The time of a task in another list: later than its mark of deletion in the one that it left. */
export const stampMove = ({ updatedAt }: Task, now: string): string =>
  stampAfter(stampAfter(updatedAt, now), now);

/**
 * The changed list, in which no task or step is older than it was before. A drag gives many of them another
 * place, but that is no edit, and must not win over one of another device.
 */
export function followStamps(known: readonly Task[], next: readonly Task[]): readonly Task[] {
  if (next === known) return next;
  const kept = new Set(next);
  const former = new Map(known.filter((task) => !kept.has(task)).map((task) => [task.id, task]));
  const stamped = next.map((task) => {
    const before = former.get(task.id);
    return before ? followStamp(before, task) : task;
  });
  return stamped.some((task, index) => task !== next[index]) ? stamped : next;
}

function followStamp(before: Task, task: Task): Task {
  const { subtasks = [], updatedAt, orderUpdatedAt } = task;
  const follow = (known: string | undefined, now: string | undefined) =>
    now && now !== known ? stampAfter(known, now) : now;
  const times = {
    updatedAt: isOnlyMoved(before, task) ? before.updatedAt : follow(before.updatedAt, updatedAt),
    orderUpdatedAt: follow(before.orderUpdatedAt, orderUpdatedAt),
  };
  const steps = followStamps(before.subtasks ?? [], subtasks);
  const isSame =
    times.updatedAt === updatedAt && times.orderUpdatedAt === orderUpdatedAt && steps === subtasks;
  return isSame ? task : { ...task, ...times, ...(task.subtasks && { subtasks: steps }) };
}

const PLACE: string[] = ['order', 'orderUpdatedAt', 'updatedAt'] satisfies (keyof Task)[];

function isOnlyMoved(before: Task, task: Task): boolean {
  const fields = Object.keys({ ...before, ...task }) as (keyof Task)[];
  const changed = fields.filter((field) => before[field] !== task[field]);
  return changed.includes('order') && changed.every((field) => PLACE.includes(field));
}
