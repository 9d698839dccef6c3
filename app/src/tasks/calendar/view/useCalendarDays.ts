import { useCallback, useMemo, useState } from 'react';
import type { Task } from '../../../records/task/task';
import { dateOnlyFromDate } from '../../../utils/dateUtils';
import { type CalendarItem, getDayMark, indexCalendarDays } from '../calendarItems';

/**
 * The items of each day. The list of a day stays the same object until one of its items changes, so
 * that the cell need not render again.
 */
export function useCalendarDays(tasks: readonly Task[], archivedTasks: readonly Task[]) {
  const days = useMemo(() => indexCalendarDays(tasks, archivedTasks), [tasks, archivedTasks]);
  const [kept] = useState(() => new Map<string, readonly CalendarItem[]>());

  const getItems = useCallback(
    (date: Date) => {
      const day = dateOnlyFromDate(date);
      const items = days.get(day) ?? NO_ITEMS;
      const before = kept.get(day);
      const isSame =
        before?.length === items.length && before.every((item, index) => item === items[index]);
      if (isSame) return before;
      kept.set(day, items);
      return items;
    },
    [days, kept],
  );

  return { getItems, getMark: (date: Date) => getDayMark(getItems(date)) };
}

const NO_ITEMS: readonly CalendarItem[] = [];
