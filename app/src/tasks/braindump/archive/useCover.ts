import { type RefObject, useLayoutEffect } from 'react';

/**
 * Keeps the keyboard out of everything that the cover hides. The focus goes to the first field of
 * the cover, and back to where it was when the cover closes.
 */
export function useCover(cover: RefObject<HTMLElement | null>, isCovering: boolean) {
  useLayoutEffect(() => {
    const parent = cover.current?.parentElement;
    if (!isCovering || !parent) return;
    const cameFrom = document.activeElement as HTMLElement | null;
    const covered = [...parent.children].filter((element) => element !== cover.current);
    const isInside = parent.contains(cameFrom);
    for (const element of covered) element.toggleAttribute('inert', true);
    // On a phone, the on-screen keyboard would open and hide half of the view.
    if (isInside && !matchMedia('(pointer: coarse)').matches) {
      cover.current?.querySelector('input')?.focus({ preventScroll: true });
    }
    return () => {
      for (const element of covered) element.toggleAttribute('inert', false);
      queueMicrotask(() => {
        const isLost = document.activeElement === document.body;
        if (isInside && isLost) cameFrom?.focus({ preventScroll: true });
      });
    };
  }, [cover, isCovering]);
}
