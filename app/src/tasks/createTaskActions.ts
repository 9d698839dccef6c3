import type { CapturedTask } from '../../supabase/functions/_shared/brainDumpInput';
import { createTaskRecord } from '../records/task/createTaskRecord';
import { stampMove } from '../records/task/followStamps';
import { insertTasks, insertTasksFromText } from '../records/task/insertTasksFromText';
import type { Task, TaskId } from '../records/task/task';
import { nextFreeTaskId } from '../records/task/taskIds';
import { addLifecycleEvent, toCancelledTask } from '../records/task/taskLifecycle';
import { nextOrder } from '../records/task/taskTree';
import { deleteOrAsk } from '../services/deleteOrAsk';
import type { SoundName } from '../services/sounds';
import { readTombstones } from '../storage/tombstones';
import { parseStoredDate } from '../utils/dateUtils';
import { idEquals } from '../utils/taskIdentity';
import {
  createStoredTaskLists,
  type StoredTaskList,
  type TaskListSetters,
} from './createStoredTaskLists';
import { type AllocateId, type InsertTasks, insertAllocated } from './insertAllocated';

/** Creates the actions on tasks. Each answers whether it was done, and plays its sound only then. */
export function createTaskActions(
  setters: TaskListSetters,
  playSound: (name: SoundName) => void,
  onComplete: (task: Task) => void,
) {
  const { active, archive, cancelled, takeBack, readTakenIds } = createStoredTaskLists(setters);
  const toNow = () => new Date().toISOString();

  return {
    /** The task as it is stored now, or undefined if it is not in the active list. */
    findTask: active.find,

    /**
     * Whether the task is or ever was in the active list. Tasks that leave this list are marked as
     * deleted from it.
     */
    hasHadTask: (id: TaskId): boolean =>
      active.find(id) !== undefined || readTombstones()['nefo-tasks']?.[id] !== undefined,

    addTask(text: string, fields: Partial<Task> = {}): boolean {
      const { reservedCollections, reservedIds } = readTakenIds();
      const id = fields.id ?? nextFreeTaskId(reservedCollections, reservedIds) ?? undefined;
      return finish(active.append(createTaskRecord(text, { ...fields, id })), 'click');
    },

    /** Adds all of them or, if the storage refuses, none. */
    addTasks(captured: readonly CapturedTask[]): boolean {
      const options = { ...readTakenIds(), place: 'last' } as const;
      const added = active.change((stored) => {
        const result = insertTasks(stored, captured, options);
        return result.ok ? result.tasks : null;
      });
      return finish(added === 'saved', 'click');
    },

    /** For a task that another window has deleted while the user was writing in it here. */
    returnTask: (task: Task) => finish(takeBack(task), 'click'),

    /** Like `addTask`, for callers that choose the id themselves and need to know why nothing was added. */
    addTaskWithResult: (text: string, allocate: AllocateId) =>
      insert(text, allocate, (stored, { id, boardItemIds }) => {
        const fields = { id, order: nextOrder(stored), ...(boardItemIds && { boardItemIds }) };
        const tasks = [...stored, createTaskRecord(text, fields)];
        return { ok: true, id: String(id), tasks };
      }),

    addBrainDumpWithResult: (text: string, allocate: AllocateId) =>
      insert(text, allocate, (stored, { id, reservedCollections, reservedIds }) =>
        insertTasksFromText(stored, text, {
          partition: 'all',
          startId: Number(id),
          reservedCollections,
          reservedIds,
        }),
      ),

    completeTask(id: TaskId, completedAt: string | number | Date | null = null): boolean {
      const task = active.find(id);
      const isMoved = move(id, active, archive, 'success', (task, now) => ({
        ...task,
        done: true,
        archivedAt: now,
        completedAt: parseStoredDate(completedAt)?.toISOString() ?? task.completedAt ?? now,
      }));
      if (task && isMoved) onComplete(task);
      return isMoved;
    },

    markTaskDone(id: TaskId): boolean {
      const task = active.find(id);
      if (!task || task.done) return false;
      const tick = (task: Task, now: string) => ({ ...task, done: true, completedAt: now });
      const isDone = finish(active.changeAt([id], tick) === 'saved', 'success');
      if (isDone) onComplete(task);
      return isDone;
    },

    unarchiveTask: (id: TaskId) =>
      move(id, archive, active, 'click', (task) => ({
        ...task,
        archivedAt: undefined,
        done: false,
        completedAt: null,
      })),

    /**
     * What users know as deleting a task. If there is no room to keep it, the user can delete it for good. This also answers
     * false, because `uncancelTask` could not bring the task back.
     *
     * The calendar deletes tasks this way, and they keep their ids. The task list uses `cancelTaskWithReceipt`, which gives
     * them new ones.
     */
    cancelTask: (id: TaskId) =>
      deleteOrAsk(
        () => move(id, active, cancelled, 'deduct', (task, now) => toCancelledTask(task, now)),
        () => finish(active.leave([id]), 'deduct') && false,
      ),

    uncancelTask: (id: TaskId) =>
      move(id, cancelled, active, 'click', (task, now) => ({
        ...addLifecycleEvent(task, 'restored', now),
        cancelledAt: undefined,
      })),

    deleteArchivedTask: (id: TaskId) =>
      finish(archive.find(id) !== undefined && archive.leave([id]), 'deduct'),

    updateTask(id: TaskId, fields: Partial<Task>): boolean {
      const list = [active, archive, cancelled].find((list) => list.find(id));
      return finish(list !== undefined && patch(list, id, fields), 'save');
    },

    /** Changes many tasks, by their ids as texts, and writes each list only once. */
    updateTasks(fields: ReadonlyMap<string, Partial<Task>>): boolean {
      const now = toNow();
      const lists = [active, archive, cancelled].filter((list) =>
        list.read().some(({ id }) => fields.has(String(id))),
      );
      const change = (task: Task) => {
        const changed = fields.get(String(task.id));
        return changed ? { ...task, updatedAt: now, ...changed } : task;
      };
      const isSaved = lists.every((list) => list.update((stored) => stored.map(change)));
      return finish(lists.length > 0 && isSaved, 'save');
    },

    /** Adds the finished cells of a bingo card to the archive, each only once. */
    archiveBingoRecords: (records: readonly Task[]) =>
      archive.update((stored) => {
        const known = new Set(stored.map(({ id }) => String(id)));
        return [...records.filter(({ id }) => !known.has(String(id))), ...stored];
      }),
  };

  function finish(isDone: boolean, sound: SoundName): boolean {
    if (isDone) playSound(sound);
    return isDone;
  }

  function patch(list: StoredTaskList, id: TaskId, fields: Partial<Task>): boolean {
    const changed = { ...fields, updatedAt: fields.updatedAt ?? toNow() };
    return list.update((stored) =>
      stored.map((task) => (idEquals(task.id, id) ? { ...task, ...changed } : task)),
    );
  }

  function move(
    id: TaskId,
    from: StoredTaskList,
    to: StoredTaskList,
    sound: SoundName,
    change: (task: Task, now: string) => Task,
  ): boolean {
    const task = from.find(id);
    if (!task) return false;
    const now = toNow();
    const moved = { ...change(task, now), updatedAt: stampMove(task, now) };
    const isMoved =
      to.enter([moved], to === active ? 'own' : 'first') && from.leave([task.id], now);
    return finish(isMoved, sound);
  }

  function insert(text: string, allocate: AllocateId, add: InsertTasks) {
    const answer = insertAllocated(active.update, text, allocate, add);
    finish(answer.ok, 'click');
    return answer;
  }
}
