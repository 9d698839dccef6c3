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

/** What the calendar knows of its days, by `YYYY-MM-DD`. */
export type CalendarDays = {
  items: ReadonlyMap<string, readonly CalendarItem[]>;
  liked: ReadonlySet<string>;
  openTask: ReadonlySet<string>;
  openSubtask: ReadonlySet<string>;
  done: ReadonlySet<string>;
};

const ORDER_STEP = 10_000;
const READ_STEP = 500;

export function indexCalendarDays(
  tasks: readonly Task[],
  archivedTasks: readonly Task[],
): CalendarDays {
  const items = new Map<string, CalendarItem[]>();
  const marks = {
    liked: new Set<string>(),
    openTask: new Set<string>(),
    openSubtask: new Set<string>(),
    done: new Set<string>(),
  };
  const shown = new Set<string>();

  for (const task of tasks) {
    for (const entry of readActive(task)) add(entry);
  }
  for (const task of archivedTasks) {
    for (const entry of readArchived(task)) {
      // A copy of an archived task is left out with all that belongs to it.
      if (!add(entry) && entry.item.type === 'task') break;
    }
  }
  return { items, ...marks };

  /** Answers false for a finished item that stands there already. */
  function add({ day, item, twinKey }: Entry): boolean {
    if (isClosed(item) && shown.has(twinKey)) return false;
    shown.add(twinKey);
    const others = items.get(day);
    if (others) others.push(item);
    else items.set(day, [item]);
    if (item.type === 'task' && item.liked) marks.liked.add(day);
    if (item.status !== 'archived' || !item.liked) marks[markOf(item)].add(day);
    return true;
  }
}

/** Reads long lists between whatever else the page does, so that the first index finds them read. */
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

/** Items that were never moved stay where they stand in the list. */
export function inCalendarOrder<Item extends Task>(items: readonly Item[]): Item[] {
  return items
    .map((item, index) => ({ item, place: item.calendarOrder ?? index * ORDER_STEP }))
    .sort((left, right) => left.place - right.place)
    .map(({ item }) => item);
}

export function calendarOrderAt(index: number): number {
  return index * ORDER_STEP;
}

/** Tells the items of a day apart. */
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

type Entry = { day: string; item: CalendarItem; twinKey: string };

const readActive = perObject((task: Task) => readEntries(task, 'active'));
const readArchived = perObject((task: Task) => readEntries(task, 'archived'));

/** The task itself comes first where it is due. */
function readEntries(task: Task, status: 'active' | 'archived'): Entry[] {
  return [task, ...(task.subtasks ?? [])].flatMap((record) => {
    const day = getDayKey(record.dueDate);
    if (!day) return [];
    const marks = record === task ? ({ type: 'task', status } as const) : markSubtask(task, status);
    // Over thousands of records, a spread that adds fields afterwards takes ten times as long.
    const item: CalendarItem = Object.assign({}, record, marks);
    return [{ day, item, twinKey: twinKeyOf(day, item) }];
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

function markOf(item: CalendarItem): 'openTask' | 'openSubtask' | 'done' {
  if (item.done || item.status === 'archived') return 'done';
  return item.type === 'task' ? 'openTask' : 'openSubtask';
}
