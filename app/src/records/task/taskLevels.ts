import { flattenTasks, idEquals, taskIdentityKeys } from '../../utils/taskIdentity';
import type { Task, TaskId } from './task';
import { getTaskPartition } from './taskPartition';
import { isSameRecord, renumberOrder } from './taskTree';

export type TaskLevelMove = {
  /** `demote` makes the task a sub-task of the parent. `promote` makes the sub-task a task of its own. */
  direction: 'demote' | 'promote';
  parentId: TaskId;
  sourceId: TaskId;
  /** The task whose place a promoted task takes. Without it, the promoted task comes after its parent. */
  targetId?: TaskId | null;
  /** The place of a demoted task among the sub-tasks. Without it, the task comes last. */
  targetSubIndex?: number | null;
  /** The other lists, whose records must not share an id with a moved one. */
  reservedCollections?: readonly (readonly Task[])[];
  /** Fields that a promoted task gets if the sub-task did not have them. */
  defaults?: Partial<Task>;
  now: string;
  /** The records as the user saw them. If the stored ones differ, the move is refused. */
  expectedSource?: Task;
  expectedParent?: Task;
};

export type TaskLevelResult =
  | { ok: true; sourceId: TaskId; tasks: readonly Task[] }
  | { ok: false; reason: TaskLevelRefusal; tasks: readonly Task[] };

type TaskLevelRefusal = 'invalid' | 'conflict' | 'inactive' | 'has_children' | 'identity_conflict';

export function moveTaskLevel(tasks: readonly Task[], move: TaskLevelMove): TaskLevelResult {
  const refuse = (reason: TaskLevelRefusal) => ({ ok: false, reason, tasks }) as const;
  const isDemote = move.direction === 'demote';
  // Scripts also call this, perhaps with values of wrong types.
  const isKnown = isDemote || move.direction === 'promote';
  if (!Array.isArray(tasks) || !isKnown) return refuse('invalid');

  const parent = findOnly(tasks, move.parentId);
  const source = findOnly(isDemote ? tasks : parent?.subtasks, move.sourceId);
  if (!parent || !source || idEquals(parent.id, source.id)) return refuse('conflict');
  if ([parent, source].some((task) => task.archivedAt || task.cancelledAt)) {
    return refuse('inactive');
  }
  const { expectedSource = source, expectedParent = parent, reservedCollections = [] } = move;
  if (!isSameRecord(source, expectedSource) || !isSameRecord(parent, expectedParent)) {
    return refuse('conflict');
  }
  if (isDemote && source.subtasks?.length) return refuse('has_children');
  if (!ownTheirIds([parent, ...flattenTasks([source])], [tasks, ...reservedCollections])) {
    return refuse('identity_conflict');
  }

  const moved = (isDemote ? demote : promote)(tasks, parent, source, move);
  return moved
    ? { ok: true, sourceId: source.id, tasks: renumberOrder(moved, move.now) }
    : refuse('conflict');
}

function findOnly(tasks: readonly Task[] | undefined, id: TaskId): Task | undefined {
  const [found, ...others] = tasks?.filter((task) => idEquals(task.id, id)) ?? [];
  return others.length ? undefined : found;
}

/**
 * Whether no other record has an id or a former id of these. Otherwise a link to one could lead to
 * the other.
 */
function ownTheirIds(records: Task[], collections: (readonly Task[])[]): boolean {
  const keys = records.flatMap(taskIdentityKeys);
  const wanted = new Set(keys);
  const holders = collections
    .flatMap(flattenTasks)
    .filter((task) => taskIdentityKeys(task).some((key) => wanted.has(key)));
  return holders.length === records.length && wanted.size === keys.length && !wanted.has('');
}

type Change = (
  tasks: readonly Task[],
  parent: Task,
  source: Task,
  move: TaskLevelMove,
) => Task[] | null;

const demote: Change = (tasks, parent, source, { targetSubIndex, now }) => {
  const siblings = parent.subtasks ?? [];
  const place = Math.max(0, targetSubIndex ?? siblings.length);
  const subtasks = siblings.toSpliced(place, 0, { ...source, updatedAt: now });
  return tasks
    .with(tasks.indexOf(parent), withSubtasks(parent, subtasks, now))
    .filter((task) => task !== source);
};

const promote: Change = (tasks, parent, source, { targetId, defaults, now }) => {
  const own = tasks.indexOf(parent);
  const place =
    targetId == null || idEquals(targetId, parent.id)
      ? own + 1
      : tasks.findIndex((task) => idEquals(task.id, targetId));
  if (place < 0) return null;
  const subtasks = parent.subtasks?.filter((subtask) => subtask !== source) ?? [];
  const task = {
    ...defaults,
    subtasks: [],
    ...source,
    // The task joins the page of its parent, where the user sees it. Its own page may be an old
    // one, from before it became a sub-task.
    partition: getTaskPartition(parent),
    updatedAt: now,
    orderUpdatedAt: now,
  };
  return tasks.with(own, withSubtasks(parent, subtasks, now)).toSpliced(place, 0, task);
};

function withSubtasks(task: Task, subtasks: readonly Task[], now: string): Task {
  return { ...task, subtasks: renumberOrder(subtasks, now), updatedAt: now };
}
