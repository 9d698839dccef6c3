import { type RefObject, useLayoutEffect } from 'react';
import { useBackButton } from './useBackButton';

type Layer = { cameFrom: HTMLElement | null; stilled: HTMLElement[] };

const layers: Layer[] = [];
let returning: HTMLElement | null = null;

/**
 * While active, only the overlay can be reached, with what opens later and what is marked with
 * `data-over-dialogs`. Afterwards the focus returns to its last place. If the overlay covers only a
 * `part` of the page, everything around that part stays usable. A phone's Back button calls `close`.
 */
export function useModal(
  active: boolean,
  overlayRef: RefObject<Element | null>,
  close: () => void,
  part: Element = document.body,
) {
  useLayoutEffect(
    () => (active ? stillPage(overlayRef.current, part) : undefined),
    [active, overlayRef, part],
  );
  useBackButton(active, close);
}

function stillPage(overlay: Element | null, part: Element): () => void {
  settlePage();
  const page = part.querySelectorAll<HTMLElement>(':scope > :not([inert], [data-over-dialogs])');
  const layer: Layer = {
    // If another dialog has closed just before, its focus has not returned yet.
    cameFrom: returning ?? (document.activeElement as HTMLElement | null),
    // An overlay that is reopened while it fades out is on the page already, and must stay usable.
    stilled: [...page].filter((element) => !element.contains(overlay)),
  };
  returning = null;
  layers.push(layer);
  setInertSoon(layer.stilled, true);

  return () => {
    settlePage();
    const at = layers.indexOf(layer);
    layers.splice(at, 1);
    const above = layers[at];
    if (above) {
      // A dialog that was opened from this one is still open. It restores the page when it closes.
      above.cameFrom = layer.cameFrom;
      above.stilled.push(...layer.stilled);
      return;
    }
    const modules = document.querySelectorAll<HTMLElement>('[data-dashboard-card]:not([inert])');
    const others = [...modules].filter((module) => !module.contains(layer.cameFrom));
    for (const module of others) module.inert = true;
    for (const element of layer.stilled) element.inert = false;
    setInertSoon(others, false);
    returning = layer.cameFrom;
    queueMicrotask(returnFocus);
  };
}

/** Puts the focus back now to where it was before the dialog that has just closed. */
export function returnFocus() {
  returning?.focus({ preventScroll: true });
  returning = null;
}

/** By then, what has opened or closed is on the screen. */
const SETTLE_MS = 150;
const USER_ACTS = ['keydown', 'pointermove', 'pointerdown', 'paste', 'dragover'];
let settle = () => {};

/** Applies delayed changes of `inert` now. Call it before focusing another part of the page. */
export function settlePage() {
  settle();
}

/**
 * Sets `inert` a little later, since the browser then visits all elements inside, which would delay
 * the next frame. If the user acts earlier, it is set before the event is handled.
 */
function setInertSoon(elements: readonly HTMLElement[], isInert: boolean) {
  const timer = setTimeout(settlePage, SETTLE_MS);
  for (const type of USER_ACTS) window.addEventListener(type, settlePage, true);
  settle = () => {
    settle = () => {};
    clearTimeout(timer);
    for (const type of USER_ACTS) window.removeEventListener(type, settlePage, true);
    for (const element of elements) element.inert = isInert;
  };
}
