import { flushSync } from 'react-dom';
import { isWriting, press, START } from './caret';
import { swallow } from './windowEvents';

/** Presses that are farther apart are meant for two things. */
export const SAME_PLACE_PX = 10;

/**
 * A press may close a form or a dialog, remove a row or open a menu before it has become a click or a
 * double click, which would then open or delete whatever has come under the pointer. So the list scrolls
 * what was pressed back under the pointer. Where it can't, the click goes to what was pressed nonetheless.
 */
export function keepPresses() {
  let first: Press | undefined;
  let isHeld = false;
  let isStray = false;

  listen('mousedown', (event) => {
    const press = readPress(event);
    isHeld = event.detail <= 1;
    if (isHeld) first = press;
    isStray = first !== undefined && hasMissed(first, press);
    if (isStray) swallow(event);
    const hold = () => isHeld && press === first && bringBack(press);
    // A form closes before the next frame, but its text may be folded only in that frame.
    requestAnimationFrame(() => {
      hold();
      requestAnimationFrame(hold);
    });
  });
  listen('mouseup', (event) => {
    if (isHeld && first && hasMoved(first)) isStray = hasMissed(first, readPress(event));
    isHeld = false;
  });
  // Whoever scrolls meanwhile has moved it on purpose.
  const letGo = () => {
    isHeld = false;
  };
  window.addEventListener('wheel', letGo, { capture: true, passive: true });
  listen('click', (event) => {
    // A click without a count was made by a key or by the page.
    if (!isStray || !event.detail) return;
    swallow(event);
    if (event.detail === 1) redirect('click');
  });
  listen('dblclick', (event) => {
    if (isStray || (first && hasMoved(first))) {
      swallow(event);
      redirect('dblclick');
    }
    // Beside the text of an open row, a double click means this text.
    if (first?.part.matches(ROWS) && !isWriting()) press(first.part.querySelector(START));
  });

  function redirect(type: 'click' | 'dblclick') {
    isStray = false;
    if (!first?.part.isConnected) return;
    // The first click on anything else may have moved it on purpose.
    if (type === 'click' || first.part.matches('article')) bringBack(first);
    const opened = findOpened(first);
    const { left, top } = opened ? first : first.part.getBoundingClientRect();
    const place = { clientX: first.x + left - first.left, clientY: first.y + top - first.top };
    const found = document.elementFromPoint(place.clientX, place.clientY) ?? first.part;
    // A dialog that the first press has opened covers what was pressed.
    if (found.closest(DIALOG) !== first.part.closest(DIALOG)) return;
    const target = opened ?? (first.part.contains(found) ? found : first.part);
    const detail = type === 'click' ? 1 : 2;
    const event = new MouseEvent(type, { bubbles: true, cancelable: true, detail, ...place });
    flushSync(() => target.dispatchEvent(event));
  }
}

/** Where the pointer was, what it pressed as a whole, and where that was. A row has a start, which opens it. */
type Press = Record<'x' | 'y' | 'left' | 'top', number> & { part: Element; start: Element | null };

function readPress({ target, clientX, clientY }: MouseEvent): Press {
  const part = (target as Element).closest(PARTS) ?? (target as Element);
  const { left, top } = part.getBoundingClientRect();
  return { x: clientX, y: clientY, part, left, top, start: part.querySelector(START) };
}

/** Tasks and their steps. */
const ROWS = '[data-braindump-task-id], [data-braindump-subtask-id], [data-schedule-payload]';
const PARTS = `button, a, label, input, textarea, select, summary, [contenteditable], [role=button], [data-thought-id], ${ROWS}, article`;

const DIALOG = 'dialog, [role=dialog]';

/** In an opened row, the browser may move a finger's second tap to the middle of another text, so any place counts. */
const hasMissed = (first: Press, second: Press) =>
  findOpened(first) !== null ||
  (first.part !== second.part &&
    Math.hypot(first.x - second.x, first.y - second.y) < SAME_PLACE_PX);

/**
 * The text of the row that the first press has opened, where other texts may have come under the pointer.
 * In the calendar's list, a step opens its task, and is then one of the rows in it.
 */
function findOpened({ part, start }: Press): Element | null {
  if (start?.ariaExpanded !== 'false' || part.contains(start)) return null;
  const payload = CSS.escape(part.getAttribute('data-schedule-payload') ?? '');
  const row = part.querySelector(`[data-schedule-payload="${payload}"]`) ?? part;
  return row.querySelector(START)?.parentElement ?? row;
}

function hasMoved({ part, left, top }: Press): boolean {
  const now = part.getBoundingClientRect();
  return now.left !== left || now.top !== top;
}

function bringBack({ part, top }: Press) {
  const list = part.matches(PARTS) && part.closest('[data-scroll-axis]');
  const way = part.getBoundingClientRect().top - top;
  // A pressed button shrinks a little.
  if (list && part.isConnected && Math.abs(way) > SAME_PLACE_PX) list.scrollTop += way;
}

function listen(
  type: 'mousedown' | 'mouseup' | 'click' | 'dblclick',
  hear: (event: MouseEvent) => void,
) {
  window.addEventListener(type, (event) => event.isTrusted && hear(event), true);
}
