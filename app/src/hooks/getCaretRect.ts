import { copyStyles } from './copyStyles';

export type CaretRect = { top: number; bottom: number };

/** The caret's position in the window or, without a caret, that of the element. */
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
  // An empty element has no line that could be measured.
  const { paddingTop } = getComputedStyle(element);
  const top =
    element.getBoundingClientRect().top + element.clientTop + Number.parseFloat(paddingTop);
  return { top, bottom: top + lineHeight(element) };
}

/** On an empty line or beside an element, the caret has no rectangle, so its neighbour's is used. */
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

/** A text field does not tell where its caret is, so an invisible copy of its text is measured. */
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
