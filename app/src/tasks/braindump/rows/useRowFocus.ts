import { type FocusEvent, type RefObject, useLayoutEffect, useRef } from 'react';
import type { Task, TaskId } from '../../../records/task/task';
import { isTextEntryTarget } from '../../../writing/isTextEntryTarget';

/**
 * Keeps the focus in the same row for users of the keyboard. When a row opens or closes, the
 * element that had the focus is removed, so the first control of the new row gets it: Enter opens a
 * task, edits its text and saves it, and Escape closes the task.
 */
export function useRowFocus(
  list: RefObject<Element | null>,
  tasks: readonly Task[],
  openId: TaskId | null,
) {
  const lastId = useRef(openId);
  const focused = useRef<{ row: Element; index: number; isWriting: boolean }>(null);

  useLayoutEffect(() => {
    const id = openId ?? lastId.current;
    lastId.current = openId;
    if (id !== null) goOn(findRow(list.current, id), { preventScroll: true });
  }, [list, openId]);

  // When the row that has the focus is removed, the next row gets it. If the user was writing in
  // the removed row, it does not, because the keys that follow would act on that next row.
  useLayoutEffect(() => {
    if (!focused.current) return;
    const { row, index, isWriting } = focused.current;
    if (row.isConnected) goOn(row);
    else if (!isWriting) goOn(list.current?.children[Math.min(index, tasks.length - 1)]);
  }, [list, tasks]);

  return {
    onFocus({ currentTarget, target }: FocusEvent) {
      const rows = [...currentTarget.children];
      const index = rows.findIndex((row) => row.contains(target));
      const row = rows[index];
      focused.current = row ? { row, index, isWriting: isTextEntryTarget(target) } : null;
    },
    onBlur() {
      focused.current = null;
    },
  };
}

function goOn(row: Element | null | undefined, options?: FocusOptions) {
  const isLost = document.activeElement === document.body;
  if (!isLost || document.documentElement.dataset.focusInput !== 'keyboard') return;
  row?.querySelector<HTMLElement>('[data-row-start]')?.focus(options);
}

export function findRow(list: Element | null, id: TaskId): Element | null {
  return list?.querySelector(`[data-braindump-task-id="${CSS.escape(String(id))}"]`) ?? null;
}
