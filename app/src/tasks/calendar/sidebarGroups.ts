import { perObject } from '../../records/perObject';
import type { Task } from '../../records/task/task';
import { dateOnlyFromDate, parseStoredDate } from '../../utils/dateUtils';
import { idEquals } from '../../utils/taskIdentity';
import { type CalendarItem, getCalendarItemKey, inCalendarOrder } from './calendarItems';

export type SidebarGroup = {
  id: 'day' | 'pending' | 'unassigned';
  items: readonly CalendarItem[];
};

/**
 * The groups of the list beside the calendar: items of the selected day, tasks that are due on
 * other days, and tasks without a date.
 */
export function getSidebarGroups(
  tasks: readonly Task[],
  dayItems: readonly CalendarItem[] = [],
  selected: string,
  today: string,
): readonly SidebarGroup[] {
  const pending: CalendarItem[] = [];
  const unassigned: CalendarItem[] = [];
  for (const task of tasks) {
    if (task.done === true) continue;
    const { day, item } = readTask(task);
    if (!item.dueDate) unassigned.push(item);
    else if (day && day !== selected && day !== today) pending.push(item);
  }
  const groups: SidebarGroup[] = [
    { id: 'day', items: dayItems },
    { id: 'pending', items: pending },
    { id: 'unassigned', items: unassigned },
  ];
  return groups.map(({ id, items }) => ({ id, items: inCalendarOrder(items) }));
}

export function findRow(groups: readonly SidebarGroup[], key: string | null) {
  for (const { id, items } of groups) {
    const index = items.findIndex((item) => getCalendarItemKey(item) === key);
    const item = items[index];
    if (item) return { id, index, item };
  }
  return null;
}

/** Puts a row back that has left its group, as a dated step does without its date. It shows its task as it is now. */
export function keepRow(
  groups: readonly SidebarGroup[],
  { id, index, item }: NonNullable<ReturnType<typeof findRow>>,
  tasks: readonly Task[],
): readonly SidebarGroup[] {
  const task = tasks.find(({ id }) => idEquals(id, item.parentId ?? item.id));
  const row = item.parent ? { ...item, parent: task ?? item.parent } : { ...item, ...task };
  const key = getCalendarItemKey(item);
  return groups.map((group) => {
    const items = group.items.filter((other) => getCalendarItemKey(other) !== key);
    return { id: group.id, items: group.id === id ? items.toSpliced(index, 0, row) : items };
  });
}

const readTask = perObject((task: Task) => ({
  day: dateOnlyFromDate(parseStoredDate(task.dueDate)),
  item: { ...task, type: 'task', status: 'active' } satisfies CalendarItem,
}));
