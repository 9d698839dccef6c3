import { type DragEvent, type RefObject, type SyntheticEvent, useState } from 'react';
import { setTaskDragData } from '../../../hooks/drag/taskDragData';
import { addUndo, withUndoSequence } from '../../../hooks/useIsLatestUndo';
import { useStableFunctions } from '../../../hooks/useStableFunctions';
import { getTaskLabel } from '../../../records/reference/getTaskLabel';
import { parseTaskLine } from '../../../records/task/captureParser';
import { moveSubtask } from '../../../records/task/moveInList';
import type { Task, TaskId } from '../../../records/task/task';
import {
  createSchedulePayload,
  readTaskDragPayload,
  type TaskDragPayload,
} from '../../../records/task/taskDragPayload';
import { applyEditedDueDate } from '../../../records/task/taskEdits';
import { nextFreeTaskId } from '../../../records/task/taskIds';
import {
  findPath,
  followPath,
  insertInPlace,
  nextOrder,
  removeSubtask,
  toggleTaskDone,
} from '../../../records/task/taskTree';
import { useUndoKey } from '../../../services/useUndoKey';
import { dateOnlyFromDate } from '../../../utils/dateUtils';
import { findTaskByReference, idEquals } from '../../../utils/taskIdentity';
import { type CalendarItem, getDayKey, isClosed } from '../calendarItems';
import type { CalendarActions } from '../calendarProps';
import {
  type DropMinute,
  findStep,
  getDroppedDueDate,
  readEdit,
  reorderItems,
  type TaskUpdate,
  undoUpdate,
  updateSubtask,
  updateTask,
  updateText,
} from './calendarChanges';
import { isInLowerHalf } from './isInLowerHalf';

type CalendarState = CalendarActions & {
  tasks: readonly Task[];
  archivedTasks: readonly Task[];
  /** Another window may cancel a task while its text is written here. */
  cancelledTasks: readonly Task[];
  selectedDate: Date;
  selectDate: (date: Date) => void;
  /** The undo key works only while this element is not covered. */
  moduleRef: RefObject<Element | null>;
};

type CalendarUndoEntry = (
  | { type: 'update'; updates: readonly TaskUpdate[]; prevSelectedDate?: Date }
  /** `date` is when the task had been completed. */
  | { type: 'unarchive'; taskId: TaskId; date: string }
  | { type: 'delete'; taskId: TaskId }
) & { undoSequence?: number };

export type CalendarChanges = ReturnType<typeof useCalendarChanges>;

/**
 * Kept outside of the component, which is mounted anew when it is maximised, so that a change can
 * still be undone then.
 */
let undoStack: readonly CalendarUndoEntry[] = [];
/** What was undone since the last change. One undo too many would otherwise take back a text for good. */
let redoStack: readonly CalendarUndoEntry[] = [];

/** Every change that the calendar makes, and its undo. The functions stay the same over all renders. */
export function useCalendarChanges(state: CalendarState) {
  const { tasks, archivedTasks, cancelledTasks, selectedDate, selectDate, moduleRef } = state;
  const toNow = () => new Date().toISOString();

  const { findUndoable } = useStableFunctions({ findUndoable: () => undoStack.find(isUndoable) });
  const [newestUndo] = useState(() => ({
    get current() {
      const entry = findUndoable();
      return entry ? [entry] : [];
    },
  }));
  const [newestRedo] = useState(() => ({
    get current() {
      return redoStack;
    },
  }));
  useUndoKey(moduleRef, newestUndo, undoCalendarChange, {
    stackRef: newestRedo,
    act: redoCalendarChange,
  });

  return useStableFunctions({
    startCalendarDrag,
    toggleCalendarItem,

    dropTaskOnDate(event: DragEvent<HTMLElement>, date: Date, minute?: DropMinute) {
      const dragged = readDrag(event);
      // The board takes what comes from another program.
      if (!dragged) return console.error('Drop error:', event.dataTransfer.types);
      event.preventDefault();
      const { taskId, subtaskId, originDate } = dragged;
      if (minute === undefined && getDayKey(originDate) === dateOnlyFromDate(date)) return;
      const task = findTask(taskId);
      const item = subtaskId === null ? task : findStep(task, subtaskId);
      if (!task || !item || !state.onUpdateTask) return;
      const dueDate = getDroppedDueDate(item.dueDate, date, minute);
      const update =
        item === task
          ? updateTask(task, { dueDate })
          : updateSubtask(task, item.id, toNow(), () => ({ dueDate }));
      if (dueDate === item.dueDate || change([update], selectedDate)) selectDate(date);
    },

    /**
     * Puts the dragged item before or after the one on which it is dropped, depending on the half
     * over which it is held.
     */
    reorderCalendarItems(
      event: DragEvent<HTMLElement>,
      items: readonly CalendarItem[],
      target: CalendarItem,
      dragged = readDrag(event),
    ) {
      if (!dragged) return;
      event.preventDefault();
      event.stopPropagation();
      const updates = reorderItems(items, dragged, target, isInLowerHalf(event), findTask, toNow());
      if (updates.length) change(updates);
    },

    toggleCalendarSubtask,

    /** Answers false if the text could not be stored and its editor is to keep it. */
    saveTaskTitleEdit: (id: TaskId, edited: string, opened?: Task): boolean =>
      !edited.trim() || saveText([id], edited, opened),

    saveDueDateEdit(id: TaskId, edited: string, opened?: Task): boolean {
      const task = findTask(id);
      if (!task) return true;
      const { text, dueDate } = applyEditedDueDate(task, edited, opened);
      const isSame = text === task.text && dueDate === task.dueDate;
      return isSame || change([updateTask(task, { text, dueDate })]);
    },

    saveSubtaskEdit: (id: TaskId, subtaskId: TaskId, edited: string, opened?: Task): boolean =>
      edited.trim()
        ? saveText([id, subtaskId], edited, opened)
        : removeCalendarSubtask(id, subtaskId),

    addCalendarSubtask(shown: Task, line: string): boolean {
      // If the task has become a step of another one, the new step comes beside it.
      const [ownerId] = locate([shown.id]) ?? [];
      const task = ownerId === undefined ? bringBack(shown) : findTask(ownerId);
      const subtaskId = nextFreeTaskId([tasks, archivedTasks, cancelledTasks]);
      if (!task || !line.trim() || subtaskId === null) return false;
      const { subtasks = [] } = task;
      const now = toNow();
      const { text, date } = parseTaskLine(line);
      const subtask = {
        id: subtaskId,
        text: text || line.trim(),
        dueDate: date,
        done: false,
        order: nextOrder(subtasks),
        createdAt: now,
        updatedAt: now,
      };
      return change([updateTask(task, { subtasks: [...subtasks, subtask] })]);
    },

    removeCalendarSubtask,

    reorderCalendarSubtasks(id: TaskId, subtaskId: TaskId, targetId: TaskId) {
      const task = findTask(id);
      if (!task) return;
      const { subtasks } = moveSubtask(task, subtaskId, targetId, toNow());
      if (subtasks !== task.subtasks) change([updateTask(task, { subtasks })]);
    },

    deleteCalendarTask(id: TaskId) {
      if (state.onCancelTask?.(id)) pushCalendarUndo({ type: 'delete', taskId: id });
    },
  });

  function toggleCalendarItem(event: SyntheticEvent, item: CalendarItem) {
    event.stopPropagation();
    if (item.parentId !== undefined) return toggleCalendarSubtask(item.parentId, item.id);
    const stored = findTask(item.id);
    const task = stored && !stored.cancelledAt ? stored : bringBack(item);
    if (!task) return;
    if (item.status !== 'archived') {
      const { done, completedAt } = toggleTaskDone(task, toNow());
      change([updateTask(task, { done, completedAt })]);
    } else if (state.onUnarchiveTask?.(item.id)) {
      const date = task.completedAt || task.archivedAt || task.dueDate || toNow();
      pushCalendarUndo({ type: 'unarchive', taskId: item.id, date });
    }
  }

  function toggleCalendarSubtask(id: TaskId, subtaskId: TaskId) {
    const task = findTask(id);
    const now = toNow();
    if (task) change([updateSubtask(task, subtaskId, now, (step) => toggleTaskDone(step, now))]);
  }

  function removeCalendarSubtask(id: TaskId, subtaskId: TaskId): boolean {
    const task = findTask(id);
    if (!task) return true;
    const { subtasks } = removeSubtask(task, subtaskId, toNow());
    return change([updateTask(task, { subtasks })]);
  }

  /**
   * Stores an edited text. If another window has moved the record meanwhile, it is changed at its
   * new place. If another window has deleted it, it is added again.
   */
  function saveText(path: readonly TaskId[], edited: string, opened?: Task): boolean {
    const now = toNow();
    const place = locate(path);
    if (place || !opened) {
      const update = place && updateText(listKnown(), place, edited, now, opened);
      return !update || change([update]);
    }
    const record = { ...opened, ...readEdit(opened, edited, false), updatedAt: now };
    const [parentId] = path.slice(0, -1);
    const parent = parentId === undefined ? undefined : findTask(parentId);
    return parent
      ? change([updateTask(parent, { subtasks: insertInPlace(parent.subtasks, record) })])
      : bringBack(record) !== undefined;
  }

  /** Returns a record to the list that another window has deleted while the user was writing in it here. */
  function bringBack(record: Task): Task | undefined {
    const { type, status, ...task } = record as CalendarItem;
    return state.onReturnTask?.(task) ? task : undefined;
  }

  /** Another window may have moved the record to another list or into another task. */
  function locate(path: readonly TaskId[]) {
    const known = listKnown();
    return followPath(known, path) ?? findPath(known, path.at(-1));
  }

  function listKnown(): Task[] {
    return [...tasks, ...archivedTasks, ...cancelledTasks];
  }

  function findTask(id: TaskId): Task | undefined {
    for (const list of [tasks, archivedTasks, cancelledTasks]) {
      // The task may have got a new id when it changed its list.
      const task = findTaskByReference(list, id);
      if (task) return task;
    }
  }

  function change(updates: readonly TaskUpdate[], prevSelectedDate?: Date): boolean {
    if (!state.onUpdateTask) return true;
    const saved = save(updates);
    if (saved.length) pushCalendarUndo({ type: 'update', updates: saved, prevSelectedDate });
    return saved.length === updates.length;
  }

  /**
   * Stores updates and answers those that were stored. Several are written at once, because
   * arranging a long list may change a thousand tasks.
   */
  function save<Update extends Pick<TaskUpdate, 'id' | 'next'>>(updates: readonly Update[]) {
    if (updates.length < 2 || !state.onUpdateTasks) {
      return updates.filter(({ id, next }) => state.onUpdateTask?.(id, next));
    }
    const fields = new Map(updates.map(({ id, next }) => [String(id), next]));
    return state.onUpdateTasks(fields) ? updates : [];
  }

  function pushCalendarUndo(entry: CalendarUndoEntry) {
    undoStack = addUndo(undoStack, entry);
    redoStack = [];
  }

  /** Whether the records of a change are still there. If not, the undo key takes back the change before. */
  function isUndoable(entry: CalendarUndoEntry): boolean {
    if (entry.type === 'update') return listUndos(entry.updates).length > 0;
    const list = entry.type === 'delete' ? cancelledTasks : tasks;
    return list.some(({ id }) => idEquals(id, entry.taskId));
  }

  function undoCalendarChange() {
    const entry = undoStack.find(isUndoable);
    // If the storage refuses, the change can still be undone later.
    if (!entry || !undo(entry)) return;
    undoStack = undoStack.filter((other) => other !== entry);
    redoStack = [...reverse(entry), ...redoStack];
  }

  function redoCalendarChange() {
    const [entry, ...others] = redoStack;
    if (!entry || !undo(entry)) return;
    redoStack = others;
    undoStack = [...reverse(entry), ...undoStack];
  }

  function undo(entry: CalendarUndoEntry): boolean | undefined {
    if (entry.type === 'delete') return state.onUncancelTask?.(entry.taskId);
    if (entry.type === 'unarchive') return state.onCompleteTask?.(entry.taskId, entry.date);
    const undos = listUndos(entry.updates);
    // A ticked task may have been archived since. Without its tick, it has to leave the archive.
    const reopened = undos.filter(
      ({ id, next }) =>
        'done' in next && !next.done && archivedTasks.some((task) => idEquals(task.id, id)),
    );
    const isUndone =
      reopened.every(({ id }) => state.onUnarchiveTask?.(id)) &&
      save(undos).length === undos.length;
    if (isUndone && entry.prevSelectedDate) selectDate(entry.prevSelectedDate);
    return isUndone;
  }

  function listUndos(updates: readonly TaskUpdate[]) {
    const known = [...tasks, ...archivedTasks];
    const now = toNow();
    return updates.flatMap((update) => undoUpdate(known, update, now));
  }
}

/** The change that takes back an undo. Deleted and restored tasks have lists where they can be found again. */
function reverse(entry: CalendarUndoEntry): CalendarUndoEntry[] {
  if (entry.type !== 'update') return [];
  const updates = entry.updates.map(({ id, previous, next }) => ({
    id,
    previous: next,
    next: previous,
  }));
  return [withUndoSequence({ type: 'update', updates })];
}

/**
 * Starts the browser's drag of an item. The mouse carries a copy of its element (`compact`), or a
 * card with its text.
 */
function startCalendarDrag(event: DragEvent<HTMLElement>, item: CalendarItem, compact = true) {
  event.stopPropagation();
  const payload = createSchedulePayload({
    taskId: item.parentId ?? item.id,
    subtaskId: item.parentId === undefined ? null : item.id,
    status: item.status,
    originDate: item.dueDate,
  });
  setTaskDragData(event, payload, { text: getTaskLabel(item), done: isClosed(item), compact });
}

function readDrag({ dataTransfer }: DragEvent): TaskDragPayload | null {
  return readTaskDragPayload(dataTransfer.getData('application/json'));
}
