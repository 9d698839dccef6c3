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

/**
 * Has to be called before a form of a card closes. The rendered text is mostly shorter than its field: without
 * this, a list that was scrolled to the end of a long text would then show the cards below.
 */
export function keepWordsInSight() {
  const caret = findCaret();
  if (!caret || !isSeen(caret)) return;
  const places: { box: Element; share: number }[] = [];
  for (let box = caret.element; box?.closest('article'); box = box.parentElement) {
    const { top, height } = box.getBoundingClientRect();
    places.push({ box, share: (caret.y - top) / height });
  }
  requestAnimationFrame(() => {
    // The innermost element around the caret that is still there now holds the rendered text.
    const place = places.find(({ box }) => box.isConnected);
    const list = place && findScrollParent(place.box);
    if (!list) return;
    const text = place.box.getBoundingClientRect();
    const y = text.top + place.share * text.height;
    const { top, bottom } = list.getBoundingClientRect();
    const getSeen = (y: number) => Math.min(Math.max(y, top + EDGE_PX), bottom - EDGE_PX);
    if (y !== getSeen(y)) list.scrollTop += y - getSeen(caret.y);
  });
}

/** Whoever has scrolled away from the caret wants to see something else. */
function isSeen({ y, list }: { y: number; list: Element }): boolean {
  const { top, bottom } = list.getBoundingClientRect();
  return y >= top && y <= bottom;
}

/** So near to its edges, a list shows a line only in part. */
const EDGE_PX = 40;

function findCaret(): { y: number; element: Element | null; list: Element } | undefined {
  const selection = getSelection();
  if (!selection?.rangeCount) return;
  const { top, height } = selection.getRangeAt(0).getBoundingClientRect();
  const element = selection.anchorNode?.parentElement;
  const list = element && findScrollParent(element);
  if (height && list) return { y: top + height / 2, element, list };
}
