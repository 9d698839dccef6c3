import { perObject } from '../../records/perObject';
import type { Task } from '../../records/task/task';
import { dateOnlyFromDate, parseStoredDate } from '../../utils/dateUtils';
import { type CalendarItem, inCalendarOrder } from './calendarItems';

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
): SidebarGroup[] {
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
  return groups
    .filter(({ items }) => items.length > 0)
    .map(({ id, items }) => ({ id, items: inCalendarOrder(items) }));
}

const readTask = perObject((task: Task) => ({
  day: dateOnlyFromDate(parseStoredDate(task.dueDate)),
  item: { ...task, type: 'task', status: 'active' } satisfies CalendarItem,
}));
