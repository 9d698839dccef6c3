import type { Task, TaskId, TaskListKey } from '../records/task/task';
import { getFormerIds } from '../records/task/taskIds';
import { addLifecycleEvent } from '../records/task/taskLifecycle';
import {
  changeAtPath,
  findPath,
  followPath,
  insertInPlace,
  nextOrder,
} from '../records/task/taskTree';
import { reportLocalFailure } from '../storage/reportLocalFailure';
import {
  addTombstones,
  readTombstones,
  removeTombstones,
  stampDeletion,
} from '../storage/tombstones';
import { stampAfter } from '../utils/stampAfter';
import { findTaskByReference, idEquals } from '../utils/taskIdentity';
import { changeTaskList, type SetTaskList } from './changeTaskList';
import { readTaskList } from './readTaskList';
import type { TaskLists } from './taskLists';

export type TaskListSetters = Pick<
  TaskLists,
  'setTasks' | 'setArchivedTasks' | 'setCancelledTasks'
>;

export type StoredTaskLists = ReturnType<typeof createStoredTaskLists>;

/**
 * Reads and changes the three lists as they are stored at that moment, since another window or an
 * earlier event may have changed them after they were rendered. Everything that screens do with
 * tasks goes through here.
 */
export function createStoredTaskLists(setters: TaskListSetters) {
  const active = createStoredTaskList('nefo-tasks', setters.setTasks);
  const archive = createStoredTaskList('nefo-archived-tasks', setters.setArchivedTasks);
  const cancelled = createStoredTaskList('nefo-cancelled-tasks', setters.setCancelledTasks);

  return {
    active,
    archive,
    cancelled,
    locate,
    bringBack,
    takeBack,
    /** The ids that no new task may get, because links to their tasks must not lead to another one. */
    readTakenIds() {
      const reservedCollections = [active, archive, cancelled].map((list) => list.read());
      return { reservedCollections, reservedIds: reservedCollections.flatMap(getFormerIds) };
    },
  };

  /** Finds the list and path of a record, which another window may have moved to another list or task. */
  function locate(path: readonly TaskId[]) {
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
  }

  /**
   * Stores a deleted record again. A step returns to the task to which `parents` leads, or becomes a task if that is
   * gone. Answers the record's place, or null if it could not be stored.
   */
  function bringBack(record: Task, parents: readonly TaskId[] = []) {
    const parent = parents.length ? locate(parents) : null;
    if (parent) {
      const result = parent.list.changeAt(parent.path, (task, updatedAt) => ({
        ...task,
        subtasks: insertInPlace(task.subtasks, { ...record, updatedAt }),
      }));
      return result === 'saved' ? { ...parent, path: [...parent.path, record.id] } : null;
    }
    const putAway = record.archivedAt ? archive : active;
    const list = record.cancelledAt ? cancelled : putAway;
    return list.enter([record], 'own') ? { list, path: [record.id] } : null;
  }

  /** Also returns a task to its list that is among the cancelled ones. Answers false if it could not be stored. */
  function takeBack(task: Task): boolean {
    const open = { id: task.id, cancelledAt: undefined };
    const place = locate([task.id]);
    if (!place) return bringBack({ ...task, ...open }) !== null;
    const copy = place.list === cancelled && findTaskByReference(cancelled.read(), task.id);
    if (!copy) return true;
    const now = new Date().toISOString();
    const restored = { ...addLifecycleEvent(copy, 'restored', now), ...open, updatedAt: now };
    return bringBack(restored) !== null && cancelled.leave([copy.id], now);
  }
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
     * Adds tasks that come from another list. They enter this list before they leave the other one,
     * so that no failure loses them. A task that was once deleted here gets a later time than its
     * deletion, or a merge would remove it again.
     */
    enter(tasks: readonly Task[], place: 'first' | 'own'): boolean {
      const ids = tasks.map(({ id }) => id);
      const deleted = readTombstones()[key] ?? {};
      const entering = tasks.map((task) => {
        const { [task.id]: deletedAt } = deleted;
        const returnedAt = stampAfter(deletedAt);
        const isLater = !deletedAt || (task.updatedAt ?? '') >= returnedAt;
        return isLater ? task : { ...task, updatedAt: returnedAt };
      });
      // An earlier move that stopped half-way may have left copies here. They are removed first, because
      // the update below is to compare the tasks with those in their former list, not with these copies.
      const hasCopies = read().some(({ id }) => ids.some((entering) => idEquals(entering, id)));
      if (hasCopies && !update((stored) => withoutIds(stored, ids))) return false;
      const isStored = update((stored) =>
        place === 'first' ? [...entering, ...stored] : entering.reduce(insertInPlace, stored),
      );
      return isStored && attempt(() => removeTombstones(key, ids));
    },

    /**
     * Removes tasks for good, or after they have entered another list. They are marked as deleted here, or a merge
     * would bring them back. The marks come last, since on a full storage they need the room that the tasks leave.
     */
    leave(ids: readonly TaskId[], now = new Date().toISOString()): boolean {
      const tasks = new Map(read().map((task) => [String(task.id), task]));
      // Each task has a time of its own. A later one would also delete the task after another device has put it back.
      const toTime = (id: TaskId) => stampDeletion([tasks.get(String(id)) ?? {}], now);
      return (
        update((stored) => withoutIds(stored, ids)) &&
        attempt(() => addTombstones(key, ids, toTime))
      );
    },
  };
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
