import { type PointerEvent, type TouchEvent, useEffect, useState } from 'react';

/** The functions that follow a press once it has become a drag. */
export type Drag = {
  move: (x: number, y: number) => void;
  drop: (x: number, y: number) => void;
  cancel: () => void;
};

type Press = {
  /** Returns null if there is nothing to drag any more. */
  start: () => Drag | null;
  /** Called after every press, whether it became a drag or not. */
  onEnd?: () => void;
};

type Hold = Press & { delay: number; slop: number };

const PULL = 6;
const CLICK_GUARD = 420;

/**
 * Turns a press into a drag: a finger must rest first, and a mouse must move. Only one press counts
 * at a time. Its drag is cancelled if the window, the pointer or the component is lost.
 */
export function usePressToDrag() {
  const [press] = useState(createPressToDrag);

  useEffect(() => {
    // A drag can only prevent scrolling if such a listener was there before the finger touched the page.
    const consent = () => {};
    window.addEventListener('touchmove', consent, { passive: false });
    return () => {
      window.removeEventListener('touchmove', consent);
      press.cancel();
    };
  }, [press]);

  return press;
}

function createPressToDrag() {
  let cancel = () => {};
  return {
    hold(event: TouchEvent, hold: Hold) {
      cancel();
      cancel = followFinger(event, hold);
    },
    /** With a `delay`, the mouse must rest first like a finger. */
    pull(event: PointerEvent, press: Press | Hold) {
      cancel();
      cancel = followMouse(event, press);
    },
    cancel: () => cancel(),
  };
}

function followFinger(
  { target, currentTarget, touches }: TouchEvent,
  { delay, slop, ...press }: Hold,
) {
  const { clientX: x, clientY: y } = touches[0] as Touch;
  const { signal, isDragging, start, move, drop, cancel } = follow(press, currentTarget);
  setTimeout(() => start(x, y), delay);
  window.addEventListener('contextmenu', keepFromPage, { signal, capture: true });

  const listen = (type: 'touchmove' | 'touchend', react: (event: globalThis.TouchEvent) => void) =>
    // All events of a finger go to the element that it touched first, even if that was removed.
    target?.addEventListener(type, react as EventListener, { signal, passive: false });
  listen('touchmove', (event) => {
    const { clientX, clientY } = event.touches[0] as Touch;
    if (event.touches.length > 1) cancel();
    else if (isDragging()) move(event, clientX, clientY);
    else if (Math.hypot(clientX - x, clientY - y) > slop) cancel();
  });
  listen('touchend', (event) => {
    const { clientX, clientY } = event.changedTouches[0] as Touch;
    drop(event, clientX, clientY);
  });
  target?.addEventListener('touchcancel', cancel, { signal });
  return cancel;
}

function followMouse(
  { pointerId, clientX: x, clientY: y, currentTarget }: PointerEvent,
  press: Press | Hold,
) {
  const { signal, isDragging, start, move, drop, cancel } = follow(press, currentTarget);
  const hold = 'delay' in press ? press : null;
  if (hold) setTimeout(() => start(x, y), hold.delay);
  const options = { signal, capture: true };
  window.addEventListener(
    'pointermove',
    (event) => {
      if (event.pointerId !== pointerId) return;
      const { clientX, clientY } = event;
      const way = Math.hypot(clientX - x, clientY - y);
      if (!isDragging() && hold && way > hold.slop) return cancel();
      if (!isDragging() && !hold && way >= PULL) start(x, y);
      if (isDragging()) move(event, clientX, clientY);
    },
    options,
  );
  window.addEventListener(
    'pointerup',
    (event) => {
      if (event.pointerId === pointerId) drop(event, event.clientX, event.clientY);
    },
    options,
  );
  return cancel;
}

function follow({ start, onEnd }: Press, region: Element) {
  const life = new AbortController();
  const { signal } = life;
  let drag: Drag | null = null;

  // A native drag would take the pointer away.
  window.addEventListener('dragstart', keepFromPage, { signal, capture: true });
  for (const type of ['blur', 'pointercancel']) window.addEventListener(type, cancel, { signal });
  document.addEventListener('visibilitychange', cancel, { signal });

  return {
    signal,
    isDragging: () => drag !== null,
    start(x: number, y: number) {
      if (signal.aborted) return;
      drag = start();
      if (!drag) return cancel();
      drag.move(x, y);
      window.addEventListener('dragend', cancel, { signal });
      window.addEventListener('keydown', cancelByKey, { signal, capture: true });
    },
    move(event: Event, x: number, y: number) {
      keepFromPage(event);
      drag?.move(x, y);
    },
    drop(event: Event, x: number, y: number) {
      if (drag) keepFromPage(event);
      end(() => drag?.drop(x, y));
    },
    cancel,
  };

  function cancelByKey(event: KeyboardEvent) {
    if (event.key !== 'Escape') return;
    keepFromPage(event);
    cancel();
  }

  function cancel() {
    end(() => drag?.cancel());
  }

  function end(finish: () => void) {
    if (signal.aborted) return;
    life.abort();
    if (drag) swallowClicks(region);
    finish();
    onEnd?.();
  }
}

/** Ignores the click that follows a drag. */
function swallowClicks(region: Element) {
  const signal = AbortSignal.timeout(CLICK_GUARD);
  const swallow = (event: MouseEvent) => {
    // One without a count was made by a key, or by the page for whoever writes on after the drag.
    if (event.detail) keepFromPage(event);
  };
  region.addEventListener('click', swallow as EventListener, { signal, capture: true });
}

function keepFromPage(event: Event) {
  event.preventDefault();
  event.stopPropagation();
}
