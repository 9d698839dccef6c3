import { findScrollParent } from '../media/useNearView';

/**
 * Scrolls until the caret is at this height in the window. The text in its field is longer than the
 * rendered one, so the clicked place would otherwise move away.
 */
export function keepCaretAt(y: number) {
  const caret = findCaret();
  if (caret) caret.list.scrollTop += caret.y - y;
}

/** Scrolls until the caret is visible. */
export function showCaret() {
  const caret = findCaret();
  if (!caret) return;
  const { top, bottom } = caret.list.getBoundingClientRect();
  if (caret.y < top || caret.y > bottom) keepCaretAt((top + bottom) / 2);
}

function findCaret(): { y: number; list: Element } | undefined {
  const selection = getSelection();
  if (!selection?.rangeCount) return;
  const { top, height } = selection.getRangeAt(0).getBoundingClientRect();
  const element = selection.anchorNode?.parentElement;
  const list = element && findScrollParent(element);
  if (height && list) return { y: top + height / 2, list };
}
