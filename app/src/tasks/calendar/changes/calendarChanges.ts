import type { Task, TaskId } from '../../../records/task/task';
import type { TaskDragPayload } from '../../../records/task/taskDragPayload';
import { applyEditedText } from '../../../records/task/taskEdits';
import { changeAtPath } from '../../../records/task/taskTree';
import { dateOnlyFromDate, formatDateForInput, parseStoredDate } from '../../../utils/dateUtils';
import { findTaskByReference, idEquals } from '../../../utils/taskIdentity';
import { type CalendarItem, calendarOrderAt, getTimeOfDay } from '../calendarItems';

/** The fields of a task that a change replaced, before and after it. */
export type TaskUpdate = { id: TaskId; previous: Partial<Task>; next: Partial<Task> };

/**
 * Where a task is dropped: at a minute of the timetable, in the row of whole days (null), or
 * anywhere on the day (undefined), which keeps its time.
 */
export type DropMinute = number | null | undefined;

export function getDroppedDueDate(dueDate: unknown, day: Date, minute: DropMinute): string {
  const time = minute === undefined && getTimeOfDay(dueDate) ? parseStoredDate(dueDate) : null;
  if (!time && minute == null) return dateOnlyFromDate(day);
  const date = new Date(day);
  if (time) date.setHours(time.getHours(), time.getMinutes(), time.getSeconds(), 0);
  else date.setHours(0, minute ?? 0, 0, 0);
  return date.toISOString();
}

/**
 * What an edited text changes in a task, or null. If the text has no date any more, `keepsDate`
 * decides whether the task keeps its date.
 */
export function readEdit(
  task: Task,
  edited: string,
  keepsDate: boolean,
  opened = task,
): Pick<Task, 'text' | 'dueDate'> | null {
  const before = task.dueDate ?? null;
  const day = parseStoredDate(opened.dueDate);
  const hasDate = applyEditedText(task, edited, opened).dueDate !== null;
  // A time alone is then that of the day which the task has.
  const line =
    keepsDate && day && hasDate ? `${formatDateForInput(dateOnlyFromDate(day))} ${edited}` : edited;
  const { text, dueDate: read } = applyEditedText(task, line, opened);
  const dueDate = read ?? (keepsDate ? before : null);
  return text === task.text && dueDate === before ? null : { text, dueDate };
}

/** The update for an edited text of the record that a path of ids leads to. */
export function updateText(
  tasks: readonly Task[],
  [id, ...below]: readonly TaskId[],
  edited: string,
  now: string,
  opened?: Task,
): TaskUpdate | null {
  const task = tasks.find((task) => idEquals(task.id, id));
  const record = below.reduce(findStep, task);
  const edit = record && readEdit(record, edited, !below.length, opened);
  if (!task || !edit) return null;
  if (!below.length) return updateTask(task, edit);
  const change = (step: Task) => ({ ...step, ...edit });
  return updateTask(task, { subtasks: changeAtPath(task.subtasks ?? [], below, now, change) });
}

export function updateTask(task: Task, next: Partial<Task>): TaskUpdate {
  const names = Object.keys(next) as (keyof Task)[];
  const previous = Object.fromEntries(names.map((name) => [name, task[name]]));
  return { id: task.id, previous, next };
}

export function updateSubtask(
  task: Task,
  id: TaskId,
  now: string,
  change: (subtask: Task) => Partial<Task>,
): TaskUpdate {
  const subtasks = task.subtasks?.map((subtask) =>
    idEquals(subtask.id, id) ? { ...subtask, ...change(subtask), updatedAt: now } : subtask,
  );
  return updateTask(task, { subtasks });
}

/**
 * Puts the dragged item before or after another one of the list. Every item gets its number, so
 * that the order stays when others come and go.
 */
export function reorderItems(
  items: readonly CalendarItem[],
  dragged: TaskDragPayload,
  target: CalendarItem,
  isAfter: boolean,
  findTask: (id: TaskId) => Task | undefined,
  now: string,
): TaskUpdate[] {
  const from = items.findIndex((item) => isDragged(item, dragged));
  const item = items[from];
  if (!item || item === target) return [];
  const others = items.toSpliced(from, 1);
  const ordered = others.toSpliced(others.indexOf(target) + (isAfter ? 1 : 0), 0, item);
  if (ordered.every((item, index) => item === items[index])) return [];

  const places = new Map(ordered.map((item, index) => [keyOf(item), calendarOrderAt(index)]));
  const place = (record: Task, parentId?: TaskId): Task => {
    const calendarOrder = places.get(keyOf({ id: record.id, parentId })) ?? record.calendarOrder;
    if (calendarOrder === record.calendarOrder) return record;
    return { ...record, calendarOrder, updatedAt: now };
  };
  const owners = new Set(ordered.map(({ parentId, id }) => parentId ?? id));
  return [...owners].flatMap((id) => {
    const task = findTask(id);
    if (!task) return [];
    const { calendarOrder } = place(task);
    const subtasks = task.subtasks?.map((subtask) => place(subtask, id));
    const next: Partial<Task> = {
      ...(calendarOrder !== task.calendarOrder && { calendarOrder }),
      ...(subtasks?.some((subtask, index) => subtask !== task.subtasks?.[index]) && { subtasks }),
    };
    return Object.keys(next).length ? updateTask(task, next) : [];
  });
}

/**
 * The updates that undo a change. Its records are found wherever they are now, since a task may
 * have become a step, and a step a task. If they are gone, there is nothing to undo.
 */
export function undoUpdate(
  tasks: readonly Task[],
  update: TaskUpdate,
  now: string,
): Pick<TaskUpdate, 'id' | 'next'>[] {
  const task = findTaskByReference(tasks, update.id);
  const parent = task ? undefined : tasks.find((task) => findStep(task, update.id));
  const undo = (record: Task) => ({ ...undoTask(record, update, now), updatedAt: now });
  return [
    ...(task ? [{ id: task.id, next: undo(task) }] : []),
    ...(parent ? [updateSubtask(parent, update.id, now, undo)] : []),
    ...listChangedSteps(update)
      .filter(({ id }) => !findStep(task, id))
      .flatMap((step) => undoUpdate(tasks, step, now)),
  ];
}

export function findStep(task: Task | undefined, id: TaskId): Task | undefined {
  return task?.subtasks?.find((step) => idEquals(step.id, id));
}

function listChangedSteps({ previous, next }: TaskUpdate): TaskUpdate[] {
  return (next.subtasks ?? []).flatMap((step) => {
    const before = previous.subtasks?.find(({ id }) => idEquals(id, step.id));
    return before && before !== step ? { id: step.id, previous: before, next: step } : [];
  });
}

/** The former values of the changed fields. Fields that were changed again since stay as they are. */
function undoTask(
  task: Task,
  { previous, next }: Omit<TaskUpdate, 'id'>,
  now: string,
): Partial<Task> {
  const { subtasks: after, ...fields } = next;
  const undone = undoFields(task, previous, fields);
  // A task's first steps came where there were none.
  if (!('subtasks' in next)) return undone;
  return {
    ...undone,
    subtasks: undoSubtasks(task.subtasks ?? [], previous.subtasks ?? [], after ?? [], now),
  };
}

function undoSubtasks(
  current: readonly Task[],
  previous: readonly Task[],
  next: readonly Task[],
  now: string,
): Task[] {
  const placeIn = (tasks: readonly Task[], id: TaskId) =>
    tasks.findIndex((task) => idEquals(task.id, id));
  const subtasks = current.flatMap((subtask) => {
    const before = previous[placeIn(previous, subtask.id)];
    const after = next[placeIn(next, subtask.id)];
    if (!before) return after ? [] : subtask;
    if (!after || before === after) return subtask;
    return { ...subtask, ...undoFields(subtask, before, after), updatedAt: now };
  });
  const isMoved =
    previous.length === next.length &&
    previous.some(({ id }, index) => !idEquals(id, next[index]?.id));
  if (isMoved) {
    const added = subtasks.filter(({ id }) => placeIn(previous, id) < 0);
    return [...previous.flatMap(({ id }) => subtasks[placeIn(subtasks, id)] ?? []), ...added];
  }
  for (const [index, subtask] of previous.entries()) {
    const isLost = placeIn(next, subtask.id) < 0 && placeIn(current, subtask.id) < 0;
    if (isLost) subtasks.splice(index, 0, { ...subtask, updatedAt: now });
  }
  return subtasks;
}

function undoFields(current: Task, previous: Partial<Task>, next: Partial<Task>): Partial<Task> {
  const names = Object.keys(next) as (keyof Task)[];
  return Object.fromEntries(
    names
      .filter((name) => previous[name] !== next[name])
      .map((name) => [name, current[name] === next[name] ? previous[name] : current[name]]),
  );
}

function isDragged({ id, parentId }: CalendarItem, { taskId, subtaskId }: TaskDragPayload) {
  return parentId === undefined
    ? subtaskId === null && idEquals(id, taskId)
    : idEquals(parentId, taskId) && idEquals(id, subtaskId);
}

function keyOf({ id, parentId }: { id: TaskId; parentId?: TaskId }): string {
  return JSON.stringify([String(parentId ?? ''), String(id)]);
}
