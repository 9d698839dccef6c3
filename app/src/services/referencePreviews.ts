import type { BoardItemId } from '../records/card/boardItem';
import { appOrigin } from '../records/reference/tavrin-permalinks';
import type { TaskId } from '../records/task/task';

type ReferenceEvent = CustomEvent<{ id: string }>;

declare global {
  /** The component that shows the card or task cancels the event. */
  interface WindowEventMap {
    'board:preview': ReferenceEvent;
    'board:locate': ReferenceEvent;
    'task:preview': ReferenceEvent;
  }
}

type Click = Pick<
  MouseEvent,
  'button' | 'metaKey' | 'ctrlKey' | 'shiftKey' | 'altKey' | 'preventDefault' | 'stopPropagation'
>;

export function openBoardItemPreview(event: Click, id: BoardItemId) {
  event.stopPropagation();
  if (!isPlainClick(event)) return;
  event.preventDefault();
  if (isTaken('board:preview', id) || isTaken('board:locate', id)) return;
  window.location.assign(`${appOrigin()}/board?${new URLSearchParams({ focus: String(id) })}`);
}

/** Opens a preview of the task. If there is none, the click follows the link to the task's page. */
export function openTaskPreview(event: Click, id: TaskId) {
  event.stopPropagation();
  if (isPlainClick(event) && isTaken('task:preview', id)) event.preventDefault();
}

/** With a modifier or another button, the browser opens a tab, a window or a menu. */
function isPlainClick({ button, metaKey, ctrlKey, shiftKey, altKey }: Click): boolean {
  return button === 0 && !metaKey && !ctrlKey && !shiftKey && !altKey;
}

/** Fires an event for a card or task. Returns whether a component has handled it. */
export function isTaken(
  type: 'board:preview' | 'board:locate' | 'task:preview',
  id: TaskId,
): boolean {
  const detail = { id: String(id) };
  return !window.dispatchEvent(new CustomEvent(type, { detail, cancelable: true }));
}
