import { useCallback, useMemo, useState } from 'react';
import type { Task } from '../../../records/task/task';
import { dateOnlyFromDate } from '../../../utils/dateUtils';
import { type CalendarItem, indexCalendarDays } from '../calendarItems';
import type { DayMark } from '../cells/DayCell';

/** What is due on which day. Days of which nothing changed keep their list, and their cells rest. */
export function useCalendarDays(tasks: readonly Task[], archivedTasks: readonly Task[]) {
  const days = useMemo(() => indexCalendarDays(tasks, archivedTasks), [tasks, archivedTasks]);
  const [kept] = useState(() => new Map<string, readonly CalendarItem[]>());

  const getItems = useCallback(
    (date: Date) => {
      const day = dateOnlyFromDate(date);
      const items = days.items.get(day) ?? NO_ITEMS;
      const before = kept.get(day);
      const isSame =
        before?.length === items.length && before.every((item, index) => item === items[index]);
      if (isSame) return before;
      kept.set(day, items);
      return items;
    },
    [days, kept],
  );

  return {
    getItems,
    getMark(date: Date): DayMark | null {
      const day = dateOnlyFromDate(date);
      return MARKS.find((mark) => days[mark].has(day)) ?? null;
    },
  };
}

const NO_ITEMS: readonly CalendarItem[] = [];

/** What is still to be done comes first. */
const MARKS: readonly DayMark[] = ['openTask', 'openSubtask', 'liked', 'done'];
