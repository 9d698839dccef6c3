/**
 * Moves the list until the caret stands where the text was clicked: as it was written, a text is longer
 * than it looks, and its later lines would go out of sight.
 */
export function keepCaretAt(y: number) {
  const selection = getSelection();
  if (!selection?.rangeCount) return;
  const { top, height } = selection.getRangeAt(0).getBoundingClientRect();
  const list = selection.anchorNode?.parentElement?.closest('[data-scroll-axis]');
  if (height && list) list.scrollTop += top + height / 2 - y;
}
