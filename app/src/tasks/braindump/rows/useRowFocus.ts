import { type FocusEvent, type RefObject, useLayoutEffect, useRef } from 'react';
import type { Task, TaskId } from '../../../records/task/task';

/**
 * What opened a row goes away with the row's old look. Whoever works with the keyboard goes on in
 * the same row: Enter opens it, Enter edits its text, Enter saves, Escape closes.
 */
export function useRowFocus(
  list: RefObject<Element | null>,
  tasks: readonly Task[],
  openId: TaskId | null,
) {
  const lastId = useRef(openId);
  const focusedIndex = useRef(-1);

  useLayoutEffect(() => {
    const id = openId ?? lastId.current;
    lastId.current = openId;
    if (id !== null) goOn(findRow(list.current, id), { preventScroll: true });
  }, [list, openId]);

  // A row that goes away takes the focus with it, and the next one gets it.
  useLayoutEffect(() => {
    const index = Math.min(focusedIndex.current, tasks.length - 1);
    if (index >= 0) goOn(list.current?.children[index]);
  }, [list, tasks]);

  return {
    onFocus({ currentTarget, target }: FocusEvent) {
      focusedIndex.current = [...currentTarget.children].findIndex((row) => row.contains(target));
    },
    onBlur() {
      focusedIndex.current = -1;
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
