import type { Task, TaskId, TaskListKey } from '../records/task/task';
import { getFormerIds, nextFreeTaskId } from '../records/task/taskIds';
import { toCancelledTask } from '../records/task/taskLifecycle';
import { isSameRecord } from '../records/task/taskTree';
import * as tombstones from '../storage/tombstones';
import { isRecord } from '../utils/isRecord';
import { stampAfter } from '../utils/stampAfter';
import { idEquals, taskWithPreviousId } from '../utils/taskIdentity';
import {
  type CanWrite,
  changeTaskList,
  findObstacle,
  mayWrite,
  type SetTaskList,
  withoutTask,
} from './changeTaskList';

/** What is needed to undo a cancel, even after other windows have changed the lists. */
export type CancelReceipt = {
  /** The task as it was before the cancel. */
  task: Task;
  /** The id of its copy among the cancelled tasks. */
  cancelledId: TaskId;
  /** Missing for a task of the active list. */
  sourceKey?: 'nefo-archived-tasks';
  /** Set if the cancel stopped half-way. The task may then stand in both lists. */
  partial?: boolean;
  /** Set if a restore stopped half-way: the records that the next one is to find. */
  undoSnapshot?: { restored: Task; cancelled: Task };
};

type CancelOptions = {
  sourceKey?: Exclude<TaskListKey, 'nefo-cancelled-tasks'>;
  id: TaskId;
  /** The task as the user saw it. If the stored one differs, the cancel is refused. */
  expectedTask?: Task;
  /**
   * The list that `sourceKey` names. `archivedTasks` is the other one of the active and the
   * archived list.
   */
  tasks: readonly Task[];
  archivedTasks?: readonly Task[];
  cancelledTasks?: readonly Task[];
  reservedIds?: readonly TaskId[];
  setTasks: SetTaskList;
  setCancelledTasks: SetTaskList;
  canWrite?: CanWrite;
  addTombstones?: typeof tombstones.addTombstones;
  removeTombstones?: typeof tombstones.removeTombstones;
  readDeletedMetadata?: () => unknown;
  now?: string;
  startId?: number;
};

type CancelResult =
  | { ok: true; receipt: CancelReceipt }
  | { ok: false; reason: CancelRefusal }
  | { ok: false; reason: 'partial'; receipt: CancelReceipt };

type CancelRefusal =
  | 'invalid'
  | 'unavailable'
  | 'missing'
  | 'ambiguous'
  | 'conflict'
  | 'save_failed'
  | 'id_unavailable';

/**
 * Moves a task to the cancelled ones under a new id. The task enters that list before it leaves its
 * own, so that no failure loses it.
 */
export function cancelTaskWithReceipt({
  sourceKey = 'nefo-tasks',
  id,
  expectedTask,
  tasks,
  archivedTasks = [],
  cancelledTasks = [],
  reservedIds = [],
  setTasks,
  setCancelledTasks,
  canWrite,
  addTombstones = tombstones.addTombstones,
  removeTombstones = tombstones.removeTombstones,
  readDeletedMetadata = tombstones.readDeletedMetadata,
  now = new Date().toISOString(),
  startId = Date.now(),
}: CancelOptions): CancelResult {
  const refuse = (reason: CancelRefusal) => ({ ok: false, reason }) as const;
  const lists = [tasks, archivedTasks, cancelledTasks];
  if (!SOURCE_KEYS.includes(sourceKey)) return refuse('invalid');
  if (!mayWrite(canWrite)) return refuse('unavailable');
  if (![...lists, reservedIds].every(Array.isArray)) return refuse('invalid');
  const [task, ...others] = tasks.filter((task) => idEquals(task.id, id));
  if (!task) return refuse('missing');
  if (others.length) return refuse('ambiguous');
  if (expectedTask && !isSameRecord(task, expectedTask)) return refuse('conflict');
  if (!Array.isArray(task.previousTaskIds ?? [])) return refuse('invalid');
  const deletedBefore = readDeleted();
  if (!deletedBefore) return refuse('save_failed');

  const deletedIds = Object.values(deletedBefore).flatMap((ids) => Object.keys(Object(ids)));
  const takenIds = [...reservedIds, ...deletedIds, ...lists.flatMap(getFormerIds)];
  const cancelledId = nextFreeTaskId(lists, takenIds, startId);
  if (cancelledId === null) return refuse('id_unavailable');

  const obstacle = findObstacle(setTasks, canWrite, task);
  if (obstacle) return refuse(obstacle);

  const deletedAt = stampAfter(task.updatedAt, now);
  const receipt = { task, cancelledId, ...(sourceKey === 'nefo-archived-tasks' && { sourceKey }) };
  try {
    // Comes first, or a storage that is full after the next write would be left with a copy of the task.
    addTombstones(sourceKey, [task.id], deletedAt);
    const entered = changeTaskList(setCancelledTasks, canWrite, (stored) =>
      stored.some((task) => idEquals(task.id, cancelledId))
        ? null
        : [createCancelledCopy(receipt, now), ...stored],
    );
    if (entered === 'refused') {
      takeBackTombstone();
      return refuse('conflict');
    }
    if (entered === 'saved' && mayWrite(canWrite)) {
      const left = changeTaskList(setTasks, canWrite, (stored) => withoutTask(stored, task));
      if (left === 'saved') return { ok: true, receipt };
    }
  } catch (error) {
    console.error(error);
  }
  takeBackTombstone();
  return { ok: false, reason: 'partial', receipt: { ...receipt, partial: true } };

  function readDeleted() {
    try {
      const deleted = readDeletedMetadata();
      return isRecord(deleted) ? (deleted as tombstones.TombstoneMap) : null;
    } catch {
      return null;
    }
  }

  /**
   * Takes back the mark of deletion if the task could not leave its list. Otherwise, the next merge
   * would remove it there.
   */
  function takeBackTombstone() {
    try {
      if (!mayWrite(canWrite) || readDeleted()?.[sourceKey]?.[id] !== deletedAt) return;
      const earlier = deletedBefore?.[sourceKey]?.[id];
      if (earlier) addTombstones(sourceKey, [id], earlier);
      else removeTombstones(sourceKey, [id]);
    } catch (error) {
      console.error(error);
    }
  }
}

export const SOURCE_KEYS: readonly string[] = ['nefo-tasks', 'nefo-archived-tasks'];

export function createCancelledCopy(
  { task, cancelledId, sourceKey }: CancelReceipt,
  at: string,
): Task {
  const { id, previousTaskIds } = taskWithPreviousId(task, cancelledId);
  return toCancelledTask(task, at, { id, previousTaskIds, cancelledFrom: sourceKey });
}
