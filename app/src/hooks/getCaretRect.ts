import { copyStyles } from './copyStyles';

export type CaretRect = { top: number; bottom: number };

/** Where the caret stands in the window; the whole element where it has none. */
export function getCaretRect(element: HTMLElement): CaretRect {
  if (element.isContentEditable) return caretInEditable(element);
  const isTextField =
    element instanceof HTMLTextAreaElement ||
    (element instanceof HTMLInputElement && element.selectionStart !== null);
  const { top, bottom } = (isTextField && caretInField(element)) || element.getBoundingClientRect();
  return { top, bottom };
}

function caretInEditable(element: HTMLElement): CaretRect {
  const { focusNode, focusOffset } = getSelection() ?? {};
  if (focusNode && element.contains(focusNode)) {
    const rect = rectAt(focusNode, focusOffset ?? 0);
    if (rect?.height) return { top: rect.top, bottom: rect.bottom };
  }
  // An empty element has no line yet.
  const { paddingTop } = getComputedStyle(element);
  const top =
    element.getBoundingClientRect().top + element.clientTop + Number.parseFloat(paddingTop);
  return { top, bottom: top + lineHeight(element) };
}

/** On an empty line and beside an element the caret has no rectangle, but its neighbour has. */
function rectAt(node: Node, offset: number): DOMRect | undefined {
  const range = new Range();
  range.setStart(node, offset);
  const caret = range.getClientRects()[0];
  if (caret) return caret;
  const isText = node instanceof Text;
  if (offset < (isText ? node.length : node.childNodes.length)) {
    range.setEnd(node, offset + 1);
    return range.getClientRects()[0];
  }
  const neighbour = isText ? node.nextSibling : node.lastChild;
  if (neighbour) range.selectNode(neighbour);
  return [...range.getClientRects()].at(-1);
}

/** A field does not tell where its caret is, so its text is laid out once more beside it. */
function caretInField(field: HTMLInputElement | HTMLTextAreaElement): CaretRect | null {
  const { selectionStart, selectionEnd, selectionDirection, value } = field;
  const caret = (selectionDirection === 'backward' ? selectionStart : selectionEnd) ?? 0;
  const { left, top } = field.getBoundingClientRect();
  const mirror = document.createElement('div');
  const marker = document.createElement('span');
  copyStyles(field, mirror);
  Object.assign(mirror.style, {
    position: 'fixed',
    inset: `${top}px auto auto ${left}px`,
    margin: '0',
    height: 'auto',
    transform: 'none',
    visibility: 'hidden',
    overflow: 'visible',
    whiteSpace: field instanceof HTMLTextAreaElement ? 'pre-wrap' : 'pre',
    overflowWrap: 'break-word',
  });
  marker.textContent = value.slice(caret) || '\u200b';
  mirror.append(value.slice(0, caret), marker);
  document.body.append(mirror);
  const rect = marker.getClientRects()[0];
  mirror.remove();
  if (!rect?.height) return null;
  const caretTop = rect.top - field.scrollTop;
  return { top: caretTop, bottom: caretTop + lineHeight(field) };
}

function lineHeight(element: Element): number {
  const { lineHeight, fontSize } = getComputedStyle(element);
  return Number.parseFloat(lineHeight) || 1.5 * (Number.parseFloat(fontSize) || 16);
}
