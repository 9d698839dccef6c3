/*
 * Clears, cancels, restores and reuses tasks by moving or copying records between the stored
 * active, archive and cancelled lists. Clearing and restoring as new write the target list before
 * the source is emptied, so a failed first write loses nothing. Cancelling leaves a receipt in
 * `undos`, where removed steps wait as well, and `undoLastDeletion` works through both kinds from
 * the newest on. Permanent deletion leaves no entry there.
 */
import { addUndo, withoutCounting, withUndoSequence } from '../../../hooks/useIsLatestUndo';
import { stampMove } from '../../../records/task/followStamps';
import type { TaskId } from '../../../records/task/task';
import { freeTaskIds } from '../../../records/task/taskIds';
import { deleteOrAsk } from '../../../services/deleteOrAsk';
import { reportLocalFailure } from '../../../storage/reportLocalFailure';
import { cancelTaskWithReceipt } from '../../cancelTaskWithReceipt';
import type { StoredTaskList } from '../../createStoredTaskLists';
import { restoreCancelledTask } from '../../restoreCancelledTask';
import type { TaskOperations } from '../taskOperations';
import { copyAsOpen, getReturnPage, restoreAsNew } from './returnTask';
import type { OperationContext } from './useTaskOperations';

/** Operations that move tasks to the archive or to the cancelled tasks, and back. */
export function createArchiveOperations({ lists, undos, play }: OperationContext) {
  const { active, archive, cancelled, bringBack, locate, readTakenIds } = lists;
  const toNow = () => new Date().toISOString();
  const undoableDeletions = {
    /** Leaves out what was restored or deleted for good since, here or in another window. */
    get current() {
      const tasks = cancelled.read();
      return undos.current.filter((deletion) => {
        // A removed step is still open to undo only while no record with its id can be found.
        if ('step' in deletion) return !locate([deletion.step.id]);
        const { task, undoSnapshot } = deletion;
        // A receipt with a snapshot stays without a search. Any other needs its cancelled copy,
        // which names the old id in `previousTaskIds` as text, hence the conversion.
        return (
          undoSnapshot || tasks.some((copy) => copy.previousTaskIds?.includes(String(task.id)))
        );
      });
    },
  };

  return {
    undoableDeletions,

    clearCompleted() {
      const now = toNow();
      const done = active.read().filter((task) => task.done === true);
      // A task ticked yesterday and cleared today gets yesterday's time as `archivedAt`. An empty
      // `completedAt` is passed over like a missing one.
      const archived = done.map((task) => ({
        ...task,
        archivedAt: task.completedAt || task.updatedAt || now,
        // A merge would drop the task if this time was older than a mark of its deletion.
        updatedAt: stampMove(task, now),
      }));
      const ids = done.map(({ id }) => id);
      // With nothing to clear, only the sound is played and no list is written.
      if (!done.length) return play('click');
      // Who undoes the last tick after this gets the task back into the list, open.
      const isCleared = withoutCounting(
        () => archive.enter(archived, 'first') && active.leave(ids, now),
      );
      if (isCleared) play('save');
    },

    cancelTaskWithUndo(id, from = 'active') {
      const [source, other] = from === 'archive' ? [archive, active] : [active, archive];
      const cancel = () => {
        const result = cancelTaskWithReceipt({
          id,
          sourceKey: source.key,
          tasks: source.read(),
          archivedTasks: other.read(),
          cancelledTasks: cancelled.read(),
          setTasks: source.update,
          setCancelledTasks: cancelled.update,
        });
        // The receipt is kept before the outcome is checked, because a failed cancel can carry one
        // too and its undo must stay possible.
        if ('receipt' in result) undos.current = addUndo(undos.current, result.receipt);
        if (!result.ok) {
          reportLocalFailure(result.reason);
          return null;
        }
        play('deduct');
        return result.receipt.cancelledId;
      };
      // The second function takes the task out of its source without a receipt, so
      // `undoLastDeletion` cannot bring it back.
      return deleteOrAsk(cancel, () => remove(source, id));
    },

    undoLastDeletion() {
      // The first entry counts as the newest. Storing `older` later also drops the entries that
      // the getter has filtered out.
      const [newest, ...older] = undoableDeletions.current;
      if (!newest) return;
      if ('step' in newest) {
        // On failure the entry stays in `undos`, so the next undo tries the same step again.
        if (!bringBack(newest.step, newest.parents)) return;
        undos.current = older;
        return play('success');
      }
      // A receipt without a `sourceKey` belongs to the active list.
      const source = newest.sourceKey ? archive : active;
      const result = restoreCancelledTask({
        receipt: newest,
        tasks: source.read(),
        cancelledTasks: cancelled.read(),
        setTasks: source.update,
        setCancelledTasks: cancelled.update,
      });
      if (result.ok) {
        undos.current = older;
        play('success');
        return;
      }
      // After a conflict, another try would fail as well and block the undo of older cancels, so
      // the receipt is dropped.
      const canRetry = result.reason === 'partial' || result.reason === 'save_failed';
      // A failed restore may return a receipt of its own, which then replaces the old one at the
      // front.
      undos.current = canRetry ? [withUndoSequence(result.receipt ?? newest), ...older] : older;
      reportLocalFailure(result.reason);
    },

    restoreCancelledAsNew({ id }, shownPage) {
      const task = cancelled.find(id);
      if (!task) return null;
      const now = toNow();
      // A task that was cancelled from the archive returns there, and any other becomes active
      // again.
      const isFinished = task.cancelledFrom === 'nefo-archived-tasks';
      const page = getReturnPage(task, shownPage);
      const restored = restoreAsNew(task, takeIds()(), now);
      const target = isFinished ? archive : active;
      // The new copy goes in first. If that fails, the cancelled task is still in its list.
      if (!target.append({ ...restored, partition: page, order: undefined })) return null;
      cancelled.leave([id], now);
      play('recharge');
      return { id: restored.id, list: isFinished ? 'archive' : 'active', page };
    },

    reuseArchivedTask(task, shownPage) {
      const page = getReturnPage(task, shownPage);
      // The id source itself is passed, not one id, so that the copy can draw several. The
      // archived task stays where it is.
      const copy = copyAsOpen(task, takeIds(), toNow());
      if (!active.append({ ...copy, partition: page, order: undefined })) return null;
      play('recharge');
      return { id: copy.id, list: 'active', page };
    },

    deletePermanently: (id) => void remove(cancelled, id),
  } satisfies Partial<TaskOperations>;

  // The result is null because there is no cancelled copy whose id could be returned, as there is
  // after `cancel`.
  function remove(list: StoredTaskList, id: TaskId) {
    if (list.leave([id])) play('deduct');
    return null;
  }

  // Reads the taken ids anew for each operation. The returned function advances a single
  // generator, and gives NaN once that has run out.
  function takeIds(): () => TaskId {
    const { reservedCollections, reservedIds } = readTakenIds();
    const ids = freeTaskIds(reservedCollections, reservedIds, Date.now());
    return () => ids.next().value ?? Number.NaN;
  }
}
