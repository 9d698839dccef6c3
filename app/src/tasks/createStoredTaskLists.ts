import type { Task, TaskId, TaskListKey } from '../records/task/task';
import { getFormerIds } from '../records/task/taskIds';
import { changeAtPath, findPath, followPath, nextOrder } from '../records/task/taskTree';
import { reportLocalFailure } from '../storage/reportLocalFailure';
import {
  addTombstones,
  readTombstones,
  removeTombstones,
  stampDeletion,
} from '../storage/tombstones';
import { stampAfter } from '../utils/stampAfter';
import { idEquals } from '../utils/taskIdentity';
import { changeTaskList, type SetTaskList } from './changeTaskList';
import { readTaskList } from './readTaskList';
import type { TaskLists } from './taskLists';

export type TaskListSetters = Pick<
  TaskLists,
  'setTasks' | 'setArchivedTasks' | 'setCancelledTasks'
>;

export type StoredTaskLists = ReturnType<typeof createStoredTaskLists>;

/**
 * The three lists as they are stored at each moment: another window, or the event before this one,
 * may have changed them since they were drawn. All that screens do with tasks goes through here.
 */
export function createStoredTaskLists(setters: TaskListSetters) {
  const active = createStoredTaskList('nefo-tasks', setters.setTasks);
  const archive = createStoredTaskList('nefo-archived-tasks', setters.setArchivedTasks);
  const cancelled = createStoredTaskList('nefo-cancelled-tasks', setters.setCancelledTasks);

  return {
    active,
    archive,
    cancelled,
    /** Where a record is now: another window may have put it away, or into another task. */
    locate(path: readonly TaskId[]) {
      const locateBy = (find: (tasks: readonly Task[]) => TaskId[] | null) => {
        for (const list of [active, archive, cancelled]) {
          const found = find(list.read());
          if (found) return { list, path: found };
        }
        return null;
      };
      return (
        locateBy((tasks) => followPath(tasks, path)) ??
        locateBy((tasks) => findPath(tasks, path.at(-1)))
      );
    },
    /** What a new id must not meet: a link to any of these has to lead where it always led. */
    readTakenIds() {
      const reservedCollections = [active, archive, cancelled].map((list) => list.read());
      return { reservedCollections, reservedIds: reservedCollections.flatMap(getFormerIds) };
    },
  };
}

export type StoredTaskList = ReturnType<typeof createStoredTaskList>;

function createStoredTaskList<Key extends TaskListKey>(key: Key, update: SetTaskList) {
  const read = () => readTaskList(key);
  /** `refused` tells that `make` found nothing to change and answered null. */
  const change = (make: (stored: readonly Task[]) => readonly Task[] | null) =>
    changeTaskList(update, undefined, make);

  return {
    key,
    update,
    read,
    find: (id: TaskId) => read().find((task) => idEquals(task.id, id)),
    change,

    /** Changes the record that a path of ids leads to; `refused` tells that it is gone. */
    changeAt(path: readonly TaskId[], make: (task: Task, now: string) => Task) {
      const now = new Date().toISOString();
      return change((stored) => {
        const changed = changeAtPath(stored, path, now, (task) => make(task, now));
        return changed === stored ? null : changed;
      });
    },

    append(task: Task): boolean {
      return update((stored) => [...stored, { ...task, order: task.order ?? nextOrder(stored) }]);
    },

    /**
     * Tasks enter their new list before they leave the old one, so that no failure loses them. A
     * merge may still know them as deleted from here.
     */
    enter(tasks: readonly Task[], place: 'first' | 'last'): boolean {
      const ids = tasks.map(({ id }) => id);
      const deleted = readTombstones()[key] ?? {};
      const entering = tasks.map((task) => {
        const { [task.id]: deletedAt } = deleted;
        const returnedAt = stampAfter(deletedAt);
        const isLater = !deletedAt || (task.updatedAt ?? '') >= returnedAt;
        return isLater ? task : { ...task, updatedAt: returnedAt };
      });
      // An earlier move may have stopped half-way. What arrives is compared with its former list, not with that.
      const hasCopies = read().some(({ id }) => ids.some((entering) => idEquals(entering, id)));
      if (hasCopies && !update((stored) => withoutIds(stored, ids))) return false;
      const isStored = update((stored) =>
        place === 'first' ? [...entering, ...stored] : [...stored, ...entering],
      );
      return isStored && attempt(() => removeTombstones(key, ids));
    },

    /** They stand in their new list already, and a merge must not bring them back here. */
    leave(ids: readonly TaskId[], now: string): boolean {
      const at = toDeletionTime(read(), ids, now);
      return (
        attempt(() => addTombstones(key, ids, at)) && update((stored) => withoutIds(stored, ids))
      );
    },

    /** For good. When the list cannot be stored, no merge may take the task out of it either. */
    remove(id: TaskId): boolean {
      const at = toDeletionTime(read(), [id]);
      return (
        update((stored) => withoutIds(stored, [id])) && attempt(() => addTombstones(key, [id], at))
      );
    },
  };
}

function toDeletionTime(tasks: readonly Task[], ids: readonly TaskId[], now?: string): string {
  const gone = new Set(ids.map(String));
  return stampDeletion(
    tasks.filter(({ id }) => gone.has(String(id))),
    now,
  );
}

function withoutIds(tasks: readonly Task[], ids: readonly TaskId[]): readonly Task[] {
  const gone = new Set(ids.map(String));
  return tasks.filter(({ id }) => !gone.has(String(id)));
}

function attempt(write: () => void): boolean {
  try {
    write();
    return true;
  } catch (error) {
    reportLocalFailure(error);
    return false;
  }
}
