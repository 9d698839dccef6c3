import { addUndo, withUndoSequence } from '../../../hooks/useIsLatestUndo';
import { stampMove } from '../../../records/task/followStamps';
import type { Task, TaskId } from '../../../records/task/task';
import { freeTaskIds } from '../../../records/task/taskIds';
import { changeAtPath, followPath } from '../../../records/task/taskTree';
import { deleteOrAsk } from '../../../services/deleteOrAsk';
import { reportLocalFailure } from '../../../storage/reportLocalFailure';
import { idEquals } from '../../../utils/taskIdentity';
import { cancelTaskWithReceipt } from '../../cancelTaskWithReceipt';
import type { StoredTaskList } from '../../createStoredTaskLists';
import { restoreCancelledTask } from '../../restoreCancelledTask';
import type { Tick } from '../../useToggleTask';
import type { TaskOperations, UndoableChange } from '../taskOperations';
import { copyAsOpen, getReturnPage, restoreAsNew } from './returnTask';
import type { OperationContext } from './useTaskOperations';

/** Operations that move tasks to the archive or to the cancelled tasks, and back. */
export function createArchiveOperations({ lists, undos, play }: OperationContext) {
  const { active, archive, cancelled, readTakenIds } = lists;
  const toNow = () => new Date().toISOString();
  const undoStack = {
    /** Leaves out the changes of tasks that were restored or deleted since, here or in another window. */
    get current() {
      const tasks = cancelled.read();
      return undos.current.filter((change) => {
        if ('ticks' in change) return change.ticks.some(({ path }) => isThere(path));
        const { task, undoSnapshot } = change;
        return (
          undoSnapshot || tasks.some((copy) => copy.previousTaskIds?.includes(String(task.id)))
        );
      });
    },
  };
  const isThere = (path: readonly TaskId[]) =>
    [active, archive].some((list) => followPath(list.read(), path));
  const record = (change: UndoableChange) => {
    undos.current = addUndo(undos.current, change);
  };

  return {
    undoStack,
    recordTicks: (tick: Tick) => record({ ticks: [tick] }),

    clearCompleted() {
      const now = toNow();
      const done = active.read().filter((task) => task.done === true);
      const archived = done.map((task) => ({
        ...task,
        archivedAt: task.completedAt || task.updatedAt || now,
        // A merge would drop the task if this time was older than a mark of its deletion.
        updatedAt: stampMove(task, now),
      }));
      const ids = done.map(({ id }) => id);
      if (!done.length) play('click');
      else if (archive.enter(archived, 'first') && active.leave(ids, now)) {
        record({ ticks: ids.map((id) => ({ path: [id] })) });
        play('save');
      }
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
        if ('receipt' in result) record(result.receipt);
        if (!result.ok) {
          reportLocalFailure(result.reason);
          return null;
        }
        play('deduct');
        return result.receipt.cancelledId;
      };
      return deleteOrAsk(cancel, () => remove(source, id));
    },

    undoLast() {
      const [newest, ...older] = undoStack.current;
      if (!newest) return;
      if ('ticks' in newest) {
        if (!putBackTicks(newest.ticks)) return;
        undos.current = older;
        return play('success');
      }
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
      undos.current = canRetry ? [withUndoSequence(result.receipt ?? newest), ...older] : older;
      reportLocalFailure(result.reason);
    },

    restoreCancelledAsNew({ id }, shownPage) {
      const task = cancelled.find(id);
      if (!task) return null;
      const now = toNow();
      const isFinished = task.cancelledFrom === 'nefo-archived-tasks';
      const page = getReturnPage(task, shownPage);
      const restored = restoreAsNew(task, takeIds()(), now);
      const target = isFinished ? archive : active;
      if (!target.append({ ...restored, partition: page, order: undefined })) return null;
      cancelled.leave([id], now);
      play('recharge');
      return { id: restored.id, list: isFinished ? 'archive' : 'active', page };
    },

    reuseArchivedTask(task, shownPage) {
      const page = getReturnPage(task, shownPage);
      const copy = copyAsOpen(task, takeIds(), toNow());
      if (!active.append({ ...copy, partition: page, order: undefined })) return null;
      play('recharge');
      return { id: copy.id, list: 'active', page };
    },

    deletePermanently: (id) => void remove(cancelled, id),
  } satisfies Partial<TaskOperations> & { recordTicks: (tick: Tick) => void };

  /** Returns false if the ticks could not be stored. */
  function putBackTicks(ticks: readonly Tick[]): boolean {
    const now = toNow();
    const cleared = archive
      .read()
      .filter(({ id }) => ticks.some(({ path }) => idEquals(path[0], id)))
      .map((task) => ({ ...task, archivedAt: undefined, updatedAt: stampMove(task, now) }));
    const ids = cleared.map(({ id }) => id);
    if (ids.length && !(active.enter(cleared, 'last') && archive.leave(ids, now))) return false;
    const putBack = (tasks: readonly Task[], { path, ...former }: Tick) =>
      changeAtPath(tasks, path, now, (task) => ({ ...task, ...former }));
    return active.change((stored) => ticks.reduce(putBack, stored)) === 'saved';
  }

  function remove(list: StoredTaskList, id: TaskId) {
    if (list.remove(id)) play('deduct');
    return null;
  }

  function takeIds(): () => TaskId {
    const { reservedCollections, reservedIds } = readTakenIds();
    const ids = freeTaskIds(reservedCollections, reservedIds, Date.now());
    return () => ids.next().value ?? Number.NaN;
  }
}
