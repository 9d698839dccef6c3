import type { MouseEvent } from 'react';

/**
 * Finds the clicked character in a stored text that looks different on the screen, so that editing
 * can start there. Null for a click by keyboard or beside the text.
 */
export function getClickTextOffset(
  { type, detail, clientX, clientY, currentTarget }: MouseEvent,
  text: string,
  element: Element = currentTarget,
): number | null {
  if (!/^(dbl)?click$/.test(type) || detail === 0) return null;
  const caret = caretAt(clientX, clientY);
  if (!caret || !element.contains(caret.node)) return null;

  const nodes = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
  let from = 0;
  while (nodes.nextNode()) {
    const shown = nodes.currentNode.nodeValue ?? '';
    // Between the items of a list, there are line breaks that the stored text may have elsewhere.
    const start = shown.trim() ? text.indexOf(shown, from) : -1;
    if (start < 0) continue;
    if (nodes.currentNode === caret.node) return start + caret.offset;
    from = start + shown.length;
  }
  return null;
}

function caretAt(x: number, y: number): { node: Node; offset: number } | null {
  if (document.caretPositionFromPoint) {
    const position = document.caretPositionFromPoint(x, y);
    return position && { node: position.offsetNode, offset: position.offset };
  }
  // Safari does not have the function above.
  const range = document.caretRangeFromPoint(x, y);
  return range && { node: range.startContainer, offset: range.startOffset };
}
