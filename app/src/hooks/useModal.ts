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
  const page = part.querySelectorAll<HTMLElement>(':scope > :not([inert], [data-over-dialogs])');
  const layer: Layer = {
    // Where one dialog follows another, the focus still stands in the first.
    cameFrom: returning ?? (document.activeElement as HTMLElement | null),
    // One that is called back while it leaves is still there.
    stilled: [...page].filter((element) => !element.contains(overlay)),
  };
  returning = null;
  layers.push(layer);
  const settle = afterPaint(() => {
    for (const element of layer.stilled) element.inert = true;
  });

  return () => {
    settle();
    const at = layers.indexOf(layer);
    layers.splice(at, 1);
    const above = layers[at];
    if (above) {
      // It was opened from here, so it takes over what is still to be given back.
      above.cameFrom = layer.cameFrom;
      above.stilled.push(...layer.stilled);
      return;
    }
    for (const element of layer.stilled) element.inert = false;
    returning = layer.cameFrom;
    queueMicrotask(() => {
      returning?.focus({ preventScroll: true });
      returning = null;
    });
  };
}

/**
 * The browser goes through the whole page for it, and what was opened is to be seen before. Whatever
 * the user does meanwhile finds it done. The answered function does it at once.
 */
function afterPaint(act: () => void): () => void {
  const acts = ['keydown', 'pointerdown', 'paste', 'dragover'];
  let isDone = false;
  const run = () => {
    if (isDone) return;
    isDone = true;
    cancelAnimationFrame(frame);
    for (const type of acts) window.removeEventListener(type, run, true);
    act();
  };
  const frame = requestAnimationFrame(() => setTimeout(run));
  for (const type of acts) window.addEventListener(type, run, true);
  return run;
}
