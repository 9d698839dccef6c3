import { type RefObject, useLayoutEffect, useRef } from 'react';
import type { TaskId } from '../../../records/task/task';

/**
 * What opened a row goes away with the row's old look. Whoever works with the keyboard goes on in
 * the same row: Enter opens it, Enter edits its text, Enter saves, Escape closes.
 */
export function useRowFocus(
  list: RefObject<Element | null>,
  openId: TaskId | null,
  editedPart: string | undefined,
) {
  const lastId = useRef(openId);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the row also changes with what is edited.
  useLayoutEffect(() => {
    const id = openId ?? lastId.current;
    lastId.current = openId;
    const isLost = document.activeElement === document.body;
    if (id === null || !isLost || document.documentElement.dataset.focusInput !== 'keyboard')
      return;
    findRow(list.current, id)
      ?.querySelector<HTMLElement>('[data-row-start]')
      ?.focus({ preventScroll: true });
  }, [list, openId, editedPart]);
}

export function findRow(list: Element | null, id: TaskId): Element | null {
  return list?.querySelector(`[data-braindump-task-id="${CSS.escape(String(id))}"]`) ?? null;
}
