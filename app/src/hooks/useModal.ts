import { type RefObject, useLayoutEffect } from 'react';

type Layer = { cameFrom: HTMLElement | null; stilled: HTMLElement[] };

const layers: Layer[] = [];
let returning: HTMLElement | null = null;

/**
 * From now on nothing can be reached but the overlay, what opens later and what is marked with
 * `data-over-dialogs`. At the end the focus goes back to where it was. An overlay that covers only a
 * part of the page leaves everything around that part as it is.
 */
export function useModal(
  active: boolean,
  overlayRef: RefObject<Element | null>,
  part: Element = document.body,
) {
  useLayoutEffect(
    () => (active ? stillPage(overlayRef.current, part) : undefined),
    [active, overlayRef, part],
  );
}

function stillPage(overlay: Element | null, part: Element): () => void {
  settlePage();
  const page = part.querySelectorAll<HTMLElement>(':scope > :not([inert], [data-over-dialogs])');
  const layer: Layer = {
    // Where one dialog follows another, the focus still stands in the first.
    cameFrom: returning ?? (document.activeElement as HTMLElement | null),
    // One that is called back while it leaves is still there.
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
      // It was opened from here, so it takes over what is still to be given back.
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
    queueMicrotask(() => {
      returning?.focus({ preventScroll: true });
      returning = null;
    });
  };
}

/** By then the user sees what has opened or closed, and all of its first cards. */
const SETTLE_MS = 150;
const USER_ACTS = ['keydown', 'pointermove', 'pointerdown', 'paste', 'dragover'];
let settle = () => {};

/** Whatever is about to reach for another part of the page than the user came from does this first. */
export function settlePage() {
  settle();
}

/**
 * The browser goes through all that is inside, which must hold up no frame that the user waits for.
 * Whatever the user does meanwhile finds it done.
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
