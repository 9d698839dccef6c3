import { type RefObject, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { useStableFunctions } from '../../../hooks/useStableFunctions';
import { getRandomStickyStyle } from '../../../records/task/stickyStyle';
import type { Task, TaskId } from '../../../records/task/task';
import { storeDraft } from '../../../storage/drafts';
import { readText } from '../../../storage/storedText';
import { dateOnlyFromDate, parseStoredDate } from '../../../utils/dateUtils';
import { idEquals } from '../../../utils/taskIdentity';
import { useKeptView } from '../../../writing/useKeptView';
import { getCalendarItemKey } from '../calendarItems';
import type { CalendarActions } from '../calendarProps';
import { readNewTasks } from '../readNewTasks';
import { findRow, getSidebarGroups, keepRow } from '../sidebarGroups';
import { type CalendarPlace, selectDay, showDay } from './calendarPlace';
import type { useCalendarDays } from './useCalendarDays';
import { DRAFT_DAY } from './useCalendarPlace';
import { findWrittenTask } from './useWrittenTask';

type SidebarState = Pick<CalendarActions, 'onAddTask' | 'onAddTasks'> & {
  isMaximized: boolean;
  place: CalendarPlace;
  today: string;
  changePlace: (rule: (place: CalendarPlace) => CalendarPlace) => void;
  tasks: readonly Task[];
  getItems: ReturnType<typeof useCalendarDays>['getItems'];
  /** The task in which the user was writing when a press or a key began. */
  written: RefObject<TaskId | null>;
};

/** The state of the list beside the days, and what days call to show something in it. */
export function useSidebar({
  isMaximized,
  place: { selected },
  today,
  changePlace,
  tasks,
  getItems,
  written,
  onAddTask,
  onAddTasks,
}: SidebarState) {
  const [isOpen, setOpen] = useState(isMaximized);
  const [expandedKey, setExpandedKey] = useState<string | null>(null);
  const list = useRef<HTMLElement>(null);
  const quickAdd = useRef<{ focus: () => void }>(null);

  useLayoutEffect(() => {
    if (isMaximized) setOpen(true);
  }, [isMaximized]);

  const dayItems = getItems(selected);
  const day = dateOnlyFromDate(selected);
  const stored = useMemo(
    () => getSidebarGroups(tasks, dayItems, day, today),
    [tasks, dayItems, day, today],
  );
  const shownDay = useRef(day);
  useLayoutEffect(() => {
    shownDay.current = day;
  }, [day]);
  const groups = useKeptView(stored, (before) => {
    const row = findRow(before, expandedKey);
    const ownerId = row?.item.parentId ?? row?.item.id;
    const isWritten = [findWrittenTask(), written.current].some((id) => idEquals(id, ownerId));
    // Whoever corrects the date of a task may press its next step, or another task, which are to stay where they were.
    const isMoved = shownDay.current === day && findRow(stored, expandedKey)?.id !== row?.id;
    return row && isWritten && isMoved ? keepRow(stored, row, tasks) : stored;
  });

  const show = (date: Date, key: string | null) => {
    changePlace((place) => selectDay(place, date));
    setExpandedKey(key);
    setOpen(true);
  };
  const actions = useStableFunctions({
    selectDay(date: Date) {
      changePlace((place) => selectDay(place, date));
      setExpandedKey(null);
    },
    openDay: (date: Date) => show(date, null),
    openTask(date: Date, id: TaskId) {
      const rows = getItems(date).filter((item) => idEquals(item.parentId ?? item.id, id));
      const row = rows.find(({ type }) => type === 'task') ?? rows[0];
      flushSync(() => show(date, row ? getCalendarItemKey(row) : null));
      const group = list.current?.querySelector<HTMLDetailsElement>('[data-sidebar-group=day]');
      if (group) group.open = true;
    },
    quickAdd(date: Date) {
      // Rendered at once, because the field may not be on the page yet.
      flushSync(() => show(date, null));
      quickAdd.current?.focus();
    },
    /** Typed words are meant for the selected day, but those that another window has left come with their own. */
    matchDraftDay(isWritten: boolean) {
      const left = readText(DRAFT_DAY, 'session');
      if (!isWritten || !left) return storeDraft(DRAFT_DAY, isWritten ? day : null);
      const date = parseStoredDate(left);
      // Another day would take away the row in which the user is writing.
      if (date && left !== day && !findWrittenTask()) changePlace((place) => showDay(place, date));
    },
    /** Answers false when nothing was added. */
    addTask(typed: string): boolean {
      const added = readNewTasks(typed, day);
      const [first] = added;
      if (!first) return false;
      const { text, dueDate, subtasks } = first;
      const isOutline = added.length > 1 || subtasks.length > 0;
      const isAdded = isOutline
        ? onAddTasks?.(added)
        : onAddTask?.(text, { dueDate, ...getRandomStickyStyle() });
      if (!isAdded) return false;
      const dueDay = parseStoredDate(dueDate);
      if (dueDay) changePlace((place) => showDay(place, dueDay));
      return true;
    },
  });

  return {
    /** Only the maximized calendar has a button that hides the list. */
    isShown: isOpen || !isMaximized,
    toggle: () => setOpen(!isOpen),
    actions,
    listProps: {
      ref: list,
      selected,
      groups: groups.filter(({ items }) => items.length > 0),
      expandedKey,
      onExpand: setExpandedKey,
      quickAdd,
      onAdd: actions.addTask,
      onWritten: actions.matchDraftDay,
    },
  };
}
