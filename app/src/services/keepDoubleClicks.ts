/**
 * The first press of a double click may close a form or a dialog, remove a row or open a menu, so that the second one
 * would open or delete whatever has come under the pointer. That press is ignored, and the double click goes to what
 * the first one fell on.
 */
export function keepDoubleClicks() {
  let first: Press;
  let last: Press;
  let isStray = false;

  listen('mousedown', (event) => {
    first = last;
    last = readPress(event);
    isStray = event.detail > 1 && first?.part !== last?.part;
    if (isStray) swallow(event);
  });
  listen('click', (event) => {
    if (isStray && event.detail > 1) swallow(event);
  });
  listen('dblclick', (event) => {
    if (!isStray) return;
    swallow(event);
    isStray = false;
    if (!first?.part.isConnected) return;
    const { left, top } = first.part.getBoundingClientRect();
    const place = { clientX: left + first.x, clientY: top + first.y };
    const target = document.elementFromPoint(place.clientX, place.clientY);
    (first.part.contains(target) ? target : first.part)?.dispatchEvent(
      new MouseEvent('dblclick', { bubbles: true, detail: 2, ...place }),
    );
  });
}

/** The pressed control, thought or card, and where in it the pointer was. */
type Press = { part: Element; x: number; y: number } | undefined;

function readPress({ target, clientX, clientY }: MouseEvent): Press {
  const part = (target as Element).closest(PARTS);
  if (!part) return;
  const { left, top } = part.getBoundingClientRect();
  return { part, x: clientX - left, y: clientY - top };
}

const PARTS =
  'button, a, label, input, textarea, select, summary, [contenteditable], [role=button], [data-thought-id], article';

function listen(type: 'mousedown' | 'click' | 'dblclick', hear: (event: MouseEvent) => void) {
  window.addEventListener(type, hear, true);
}

function swallow(event: MouseEvent) {
  event.preventDefault();
  event.stopImmediatePropagation();
}
