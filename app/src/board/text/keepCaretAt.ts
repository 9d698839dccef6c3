import { findScrollParent } from '../media/useNearView';

/**
 * Scrolls until the caret stands where the text was clicked: as it was written, a text is longer than
 * it looks, and its later lines would go out of sight.
 */
export function keepCaretAt(y: number) {
  const caret = findCaret();
  if (caret) caret.list.scrollTop += caret.y - y;
}

/** Brings the caret back where it went out of sight. */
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
