import { perObject } from '../../records/perObject';
import type { Task, TaskId } from '../../records/task/task';
import { whenIdle } from '../../services/whenIdle';
import { dateOnlyFromDate, parseStoredDate } from '../../utils/dateUtils';

/** A task or a sub-task as the calendar shows it on the day when it is due. */
export type CalendarItem = Task & {
  type: 'task' | 'subtask';
  status: 'active' | 'archived' | 'subtask';
  parent?: Task;
  parentId?: TaskId;
  parentText?: string;
  mainTaskColor?: string;
  parentArchived?: boolean;
};

/** What is due on each day, by `YYYY-MM-DD`. */
type CalendarDays = ReadonlyMap<string, readonly CalendarItem[]>;

/** The most important kind of item on a day, which decides the mark of the day. */
export type DayMark = (typeof MARKS)[number];

const MARKS = ['openTask', 'openSubtask', 'liked', 'done'] as const;
const ORDER_STEP = 10_000;
const READ_STEP = 500;

export function indexCalendarDays(
  tasks: readonly Task[],
  archivedTasks: readonly Task[],
): CalendarDays {
  const index = createDayIndex();
  for (const task of tasks) readActive(task).forEach(index.add);

  const archive = indexArchive(archivedTasks);
  const hasTwins = [...index.shown].some((name) => archive.shown.has(name));
  const archived = hasTwins ? addArchive(archivedTasks, index.shown).days : archive.days;
  const days = new Map<string, readonly CalendarItem[]>(index.days);
  for (const [day, items] of archived) days.set(day, [...(days.get(day) ?? []), ...items]);
  return days;
}

export const getDayMark = perObject((items: readonly CalendarItem[]): DayMark | '' => {
  const marks = new Set(items.map(markOf));
  return MARKS.find((mark) => marks.has(mark)) ?? '';
});

/**
 * Reads long lists piece by piece while the page is idle, so that the first call of
 * `indexCalendarDays` is fast.
 */
export async function readAhead(tasks: readonly Task[], archivedTasks: readonly Task[]) {
  for (const [list, read] of [
    [tasks, readActive],
    [archivedTasks, readArchived],
  ] as const) {
    for (let start = 0; start < list.length; start += READ_STEP) {
      await new Promise<void>(whenIdle);
      list.slice(start, start + READ_STEP).forEach(read);
    }
  }
}

/** Done, archived, or part of an archived task. */
export function isClosed({ done, status, parentArchived }: CalendarItem): boolean {
  return done === true || status === 'archived' || parentArchived === true;
}

/** Open items come first, unless the user has given them a place. */
export function listDayItems(items: readonly CalendarItem[] = []): CalendarItem[] {
  return inCalendarOrder([
    ...items.filter((item) => !isClosed(item)),
    ...items.filter((item) => isClosed(item)),
  ]);
}

/** Sorts items as the user has arranged them. Those that were never moved keep their place in the list. */
export function inCalendarOrder<Item extends Task>(items: readonly Item[]): Item[] {
  return items
    .map((item, index) => ({ item, place: item.calendarOrder ?? index * ORDER_STEP }))
    .sort((left, right) => left.place - right.place)
    .map(({ item }) => item);
}

export function calendarOrderAt(index: number): number {
  return index * ORDER_STEP;
}

/** A key by which the items of a day can be told apart. */
export function getCalendarItemKey({ type, parentId = '', id }: CalendarItem): string {
  return [type, parentId, id].join('-');
}

/** The local `YYYY-MM-DD` of a due date, or an empty text. */
export function getDayKey(dueDate: unknown): string {
  return dateOnlyFromDate(parseStoredDate(dueDate));
}

/** The local `HH:MM` of a due date, or an empty text for a whole day. */
export function getTimeOfDay(dueDate: unknown): string {
  if (typeof dueDate === 'string' && !/[T ]\d{1,2}:\d\d/.test(dueDate)) return '';
  return parseStoredDate(dueDate)?.toTimeString().slice(0, 5) ?? '';
}

/** The index of the archive is kept, because the archive is the longest list and hardly ever changes. */
const indexArchive = perObject((archivedTasks: readonly Task[]) => addArchive(archivedTasks));

function addArchive(archivedTasks: readonly Task[], shown?: ReadonlySet<string>) {
  const index = createDayIndex(shown);
  for (const task of archivedTasks) {
    for (const entry of readArchived(task)) {
      // If an archived task is left out as a copy, its sub-tasks are left out too.
      if (!index.add(entry) && entry.item.type === 'task') break;
    }
  }
  return index;
}

function createDayIndex(before?: ReadonlySet<string>) {
  const days = new Map<string, CalendarItem[]>();
  const shown = new Set(before);
  return {
    days,
    shown,
    /** Adds an item to its day. Answers false for a finished item that is there already. */
    add({ day, item, names }: Entry): boolean {
      if (isClosed(item) && names.some((name) => shown.has(name))) return false;
      for (const name of names) shown.add(name);
      const others = days.get(day);
      if (others) others.push(item);
      else days.set(day, [item]);
      return true;
    },
  };
}

/**
 * An item of a day. Two windows may have left the same task in both lists, open in one and finished
 * in the other. Such copies have one of `names` in common.
 */
type Entry = { day: string; item: CalendarItem; names: readonly string[] };

const readActive = perObject((task: Task) => readEntries(task, 'active'));
const readArchived = perObject((task: Task) => readEntries(task, 'archived'));

/** The entries of a task and its sub-tasks, the task first, as far as they are due. */
function readEntries(task: Task, status: 'active' | 'archived'): Entry[] {
  return [task, ...(task.subtasks ?? [])].flatMap((record) => {
    const day = getDayKey(record.dueDate);
    if (!day) return [];
    const marks = record === task ? ({ type: 'task', status } as const) : markSubtask(task, status);
    // A spread with further fields takes ten times as long, which counts for thousands of records.
    const item: CalendarItem = Object.assign({}, record, marks);
    return [{ day, item, names: [twinKeyOf(day, item), `${day} ${getCalendarItemKey(item)}`] }];
  });
}

function markSubtask(parent: Task, status: 'active' | 'archived') {
  return {
    type: 'subtask',
    status: 'subtask',
    parent,
    parentId: parent.id,
    parentText: parent.text,
    mainTaskColor: parent.colorClass,
    ...(status === 'archived' && { parentArchived: true }),
  } as const;
}

function twinKeyOf(day: string, item: CalendarItem): string {
  const closedAt = item.completedAt || item.archivedAt || '';
  const texts = [item.parentText, item.text].map((text = '') => text.trim().replace(/\s+/g, ' '));
  return [day, item.type, ...texts, closedAt].join('\0');
}

function markOf({ type, status, done, liked }: CalendarItem): DayMark {
  if (!done && status !== 'archived') return type === 'task' ? 'openTask' : 'openSubtask';
  return liked && type === 'task' ? 'liked' : 'done';
}
