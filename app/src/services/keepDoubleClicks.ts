/** Two quick taps that are farther apart are meant for two things. */
const SAME_PLACE_PX = 10;

/**
 * The first press of a double click may close a form or a dialog, remove a row or open a menu, so that the next ones
 * would open or delete whatever has come under the pointer. These are ignored, and the double click goes to what the
 * first one fell on.
 */
export function keepDoubleClicks() {
  let first: Press | undefined;
  let isStray = false;

  listen('mousedown', (event) => {
    const press = readPress(event);
    if (event.detail <= 1) first = press;
    isStray = first !== undefined && hasMissed(first, press);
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
    const place = { clientX: first.x + left - first.left, clientY: first.y + top - first.top };
    const found = document.elementFromPoint(place.clientX, place.clientY) ?? first.part;
    // A dialog that the first press has opened covers what was pressed.
    if (found.closest(DIALOG) !== first.part.closest(DIALOG)) return;
    const target = first.part.contains(found) ? found : first.part;
    target.dispatchEvent(new MouseEvent('dblclick', { bubbles: true, detail: 2, ...place }));
  });
}

/** Where the pointer was, what it pressed as a whole, and where that was. */
type Press = { x: number; y: number; part: Element; left: number; top: number };

function readPress({ target, clientX, clientY }: MouseEvent): Press {
  const part = (target as Element).closest(PARTS) ?? (target as Element);
  const { left, top } = part.getBoundingClientRect();
  return { x: clientX, y: clientY, part, left, top };
}

const PARTS =
  'button, a, label, input, textarea, select, summary, [contenteditable], [role=button], [data-thought-id], [data-braindump-task-id], [data-schedule-payload], article';

const DIALOG = 'dialog, [role=dialog]';

const hasMissed = (first: Press, second: Press) =>
  first.part !== second.part && Math.hypot(first.x - second.x, first.y - second.y) < SAME_PLACE_PX;

function listen(type: 'mousedown' | 'click' | 'dblclick', hear: (event: MouseEvent) => void) {
  window.addEventListener(type, hear, true);
}

function swallow(event: MouseEvent) {
  event.preventDefault();
  event.stopImmediatePropagation();
}
