import { type RefObject, useLayoutEffect, useRef } from 'react';
import type { Task, TaskId } from '../../../records/task/task';
import { parseStoredDate } from '../../../utils/dateUtils';
import { idEquals } from '../../../utils/taskIdentity';
import { readNewStep } from '../../pieces/newSteps';
import type { TextDrafts } from '../../pieces/textDrafts';
import { findRow, type SidebarGroup } from '../sidebarGroups';

type FollowedTask = {
  /** The selected day as `YYYY-MM-DD`, and what the list shows beside it. */
  day: string;
  groups: readonly SidebarGroup[];
  expandedKey: string | null;
  drafts: TextDrafts;
  followedId: RefObject<TaskId | null>;
  list: RefObject<HTMLElement | null>;
  selectDay: (date: Date) => void;
};

/** Whether the task has a half-written text or step. */
export const hasWords = (item: Task, drafts: TextDrafts): boolean =>
  Boolean(drafts.get(item.id) || readNewStep(item));

/**
 * If the date of a task changes in which the user is writing, also by another window, the row of this
 * task moves to another group. The list then shows that group.
 */
export function useFollowedTask(state: FollowedTask) {
  const { day, groups, expandedKey, drafts, followedId, list, selectDay } = state;
  const seen = useRef(state);

  useLayoutEffect(() => {
    const before = seen.current;
    seen.current = state;
    if (!expandedKey || before.groups === groups || before.day !== day) return;
    const followed = followedId.current;
    followedId.current = null;
    const { id } = findRow(before.groups, expandedKey) ?? {};
    const row = findRow(groups, expandedKey);
    if (!row || !id || row.id === id) return;

    const { item } = row;
    if (!idEquals(item.id, followed) && !hasWords(item, drafts)) return;
    const date = parseStoredDate(item.dueDate);
    const undated = list.current?.querySelector<HTMLDetailsElement>(
      '[data-sidebar-group=unassigned]',
    );
    if (date) selectDay(date);
    else if (undated) undated.open = true;
  });
}
