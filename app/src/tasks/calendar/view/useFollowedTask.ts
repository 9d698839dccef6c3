import { type RefObject, useLayoutEffect, useRef } from 'react';
import type { Task, TaskId } from '../../../records/task/task';
import { parseStoredDate } from '../../../utils/dateUtils';
import { idEquals } from '../../../utils/taskIdentity';
import { readNewStep } from '../../pieces/newSteps';
import type { TextDrafts } from '../../pieces/textDrafts';
import { getCalendarItemKey } from '../calendarItems';
import type { SidebarGroup } from '../sidebarGroups';

type FollowedTask = {
  /** The selected day as `YYYY-MM-DD`, and what the list shows beside it. */
  day: string;
  groups: readonly SidebarGroup[];
  expandedKey: string | null;
  tasks: readonly Task[];
  drafts: TextDrafts;
  followedId: RefObject<TaskId | null>;
  list: RefObject<HTMLElement | null>;
  selectDay: (date: Date) => void;
};

/**
 * If the date of a task changes in which the user is writing, also by another window, the row of this
 * task moves to another group. The list then shows that group.
 */
export function useFollowedTask(state: FollowedTask) {
  const { day, groups, expandedKey, tasks, drafts, followedId, list, selectDay } = state;
  const seen = useRef(state);

  useLayoutEffect(() => {
    const before = seen.current;
    seen.current = state;
    if (!expandedKey || before.groups === groups || before.day !== day) return;
    const followed = followedId.current;
    followedId.current = null;
    const from = findItem(before.groups, expandedKey);
    if (!from || from.id === findItem(groups, expandedKey)?.id) return;

    const { item } = from;
    const task = tasks.find(({ id }) => idEquals(id, item.parentId ?? item.id));
    if (!task || !(idEquals(task.id, followed) || drafts.get(task.id) || readNewStep(task))) return;
    const step = task.subtasks?.find(({ id }) => idEquals(id, item.id));
    const date = parseStoredDate((item.type === 'subtask' ? step : task)?.dueDate);
    const undated = list.current?.querySelector<HTMLDetailsElement>(
      '[data-sidebar-group=unassigned]',
    );
    if (date) selectDay(date);
    else if (undated) undated.open = true;
  });
}

function findItem(groups: readonly SidebarGroup[], key: string) {
  for (const { id, items } of groups) {
    const item = items.find((item) => getCalendarItemKey(item) === key);
    if (item) return { id, item };
  }
  return null;
}
