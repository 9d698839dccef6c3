/*
 * Brings a cancelled task back into the list it came from, using the receipt of the cancel. After
 * the checks, the copy in the cancelled list and any task with the old id decide the case: put
 * back, finish an earlier attempt, or refuse. The task enters its own list before the copy is
 * removed, so a stop in between leaves two records rather than none. Such a stop returns a receipt
 * with both records, and passing it in again continues from there.
 */
import type { Task } from '../records/task/task';
import { addLifecycleEvent } from '../records/task/taskLifecycle';
import { insertInPlace, isSameRecord } from '../records/task/taskTree';
import * as tombstones from '../storage/tombstones';
import { stampAfter } from '../utils/stampAfter';
import { idEquals, taskWithPreviousId } from '../utils/taskIdentity';
import { type CancelReceipt, createCancelledCopy, SOURCE_KEYS } from './cancelTaskWithReceipt';
import {
  type CanWrite,
  changeTaskList,
  findObstacle,
  mayWrite,
  type SetTaskList,
  withoutTask,
} from './changeTaskList';

type RestoreOptions = {
  receipt: CancelReceipt;
  /** The list that the receipt's task came from. */
  tasks: readonly Task[];
  cancelledTasks: readonly Task[];
  setTasks: SetTaskList;
  setCancelledTasks: SetTaskList;
  canWrite?: CanWrite;
  addTombstones?: typeof tombstones.addTombstones;
  removeTombstones?: typeof tombstones.removeTombstones;
  now?: string;
};

/**
 * With "partial", keep the returned receipt for the next call: its `undoSnapshot` is what lets
 * that call recognise the half-finished state.
 */
type RestoreResult = { ok: true } | { ok: false; reason: RestoreRefusal; receipt?: CancelReceipt };

type RestoreRefusal =
  'invalid' | 'unavailable' | 'missing' | 'ambiguous' | 'conflict' | 'save_failed' | 'partial';

/** Undoes a cancel, or finishes a restore that stopped half-way. The task gets its old id back. */
export function restoreCancelledTask({
  receipt,
  tasks,
  cancelledTasks,
  setTasks,
  setCancelledTasks,
  canWrite,
  addTombstones = tombstones.addTombstones,
  removeTombstones = tombstones.removeTombstones,
  now = new Date().toISOString(),
}: RestoreOptions): RestoreResult {
  const refuse = (reason: RestoreRefusal, receipt?: CancelReceipt): RestoreResult => ({
    ok: false,
    reason,
    receipt,
  });
  const { task, sourceKey = 'nefo-tasks', partial, undoSnapshot } = receipt;
  // A receipt without a key counts as coming from the main list. The setter has to belong to the
  // same list, because the key is used for the tombstones only.
  if (!SOURCE_KEYS.includes(sourceKey)) return refuse('invalid');
  if (!mayWrite(canWrite)) return refuse('unavailable');
  if (!task || ![tasks, cancelledTasks].every(Array.isArray)) return refuse('invalid');

  // Records that already have the old id in the source list. Normally there are none.
  const standing = tasks.filter(({ id }) => idEquals(id, task.id));
  const ofTask = cancelledTasks.filter((copy) => copy.previousTaskIds?.includes(String(task.id)));
  // If two windows cancel tasks in the same millisecond, one of the copies gets another id. So the
  // copy is found by the former id of the task.
  const { id: cancelledId } = ofTask.find(({ id }) => idEquals(id, receipt.cancelledId)) ??
    ofTask[0] ?? { id: receipt.cancelledId };
  const copies = ofTask.filter(({ id }) => idEquals(id, cancelledId));

  // If the task is not in its list and the copy is unchanged, the earlier attempt wrote nothing
  // that matters, and the restore starts afresh below.
  if (undoSnapshot && (standing.length || !isOnly(copies, undoSnapshot.cancelled))) {
    // Both records must be just as the earlier attempt left them; the copy may already be gone.
    // Anything edited since then is a conflict, so that no newer change is overwritten.
    const isAsLeft =
      isOnly(standing, undoSnapshot.restored) &&
      (!copies.length || isOnly(copies, undoSnapshot.cancelled));
    return isAsLeft ? dropCancelled(undoSnapshot) : refuse('conflict', receipt);
  }
  // The cancel stopped before it made a copy and the task still stands unchanged, so there is
  // nothing to undo.
  if (partial && !copies.length && isOnly(standing, task)) return { ok: true };

  const [cancelled, ...others] = copies;
  if (!cancelled) return refuse('missing');
  if (others.length) return refuse('ambiguous');
  // A string has `includes` too, so a damaged field could pass the filter above. It is refused
  // before a task is built from it.
  if (!Array.isArray(cancelled.previousTaskIds ?? [])) return refuse('invalid');
  if (!standing.length) return putBack(cancelled);

  // The cancel stopped before the task left its list, so only the copy has to be removed.
  const isUntouched =
    partial &&
    isOnly(standing, task) &&
    isSameRecord(cancelled, createCancelledCopy(receipt, cancelled.cancelledAt ?? ''));
  return isUntouched ? dropCancelled({ restored: task, cancelled }) : refuse('conflict');

  function putBack(cancelled: Task): RestoreResult {
    // The stamps build on each other: the time of removal on the task's last update, and the new
    // `updatedAt` on that time.
    const deletedAt = stampAfter(task.updatedAt, cancelled.cancelledAt ?? now);
    const reopened = {
      ...taskWithPreviousId(cancelled, task.id),
      cancelledAt: undefined,
      cancelledFrom: undefined,
      updatedAt: stampAfter(deletedAt, now),
    };
    const restored = addLifecycleEvent(reopened, 'restored', now);
    // Taken before any write, since a later attempt compares the stored records with exactly these
    // two.
    const undoSnapshot = { restored, cancelled };

    // Asked before the source list is written. If the cancelled list cannot be changed, the
    // restore ends with nothing moved.
    const obstacle = findObstacle(setCancelledTasks, canWrite, cancelled);
    if (obstacle) return refuse(obstacle);
    // Checks the stored list again, because it may have changed since `tasks` was passed in. Null
    // gives up the write, which is reported as a conflict.
    const entered = changeTaskList(setTasks, canWrite, (stored) =>
      stored.some(({ id }) => idEquals(id, task.id)) ? null : insertInPlace(stored, restored),
    );
    if (entered === 'refused') return refuse('conflict');
    if (entered === 'failed') return refuse('partial', { ...receipt, undoSnapshot });
    return dropCancelled(undoSnapshot);
  }

  /**
   * Removes the copy from the cancelled tasks after the task is back in its own list. If this
   * fails, the next restore goes on here.
   */
  function dropCancelled(undoSnapshot: { restored: Task; cancelled: Task }): RestoreResult {
    // Prepared first because each way out before the end returns it, including an exception.
    const stopped = refuse('partial', { ...receipt, undoSnapshot });
    try {
      if (!mayWrite(canWrite)) return stopped;
      // A tombstone marks an id as deleted, so the one for the old id has to go now that the task
      // has it again.
      removeTombstones(sourceKey, [task.id]);
      // If an earlier attempt already removed the copy, the list is returned unchanged and the
      // remaining steps still run.
      const left = changeTaskList(setCancelledTasks, canWrite, (stored) =>
        stored.some(({ id }) => idEquals(id, cancelledId))
          ? withoutTask(stored, undoSnapshot.cancelled)
          : stored,
      );
      // Permission is asked again, as it may have been lost during the write. The copy gets its
      // tombstone only after its removal was saved.
      if (left !== 'saved' || !mayWrite(canWrite)) return stopped;
      const { updatedAt } = undoSnapshot.cancelled;
      addTombstones('nefo-cancelled-tasks', [cancelledId], stampAfter(updatedAt, now));
      return { ok: true };
    } catch (error) {
      console.error(error);
      return stopped;
    }
  }
}

/**
 * True only for a list with exactly one record that is the same as `task`. An empty list gives
 * false.
 */
function isOnly(tasks: readonly Task[], task: Task): boolean {
  const [found, ...others] = tasks;
  return found !== undefined && !others.length && isSameRecord(found, task);
}
