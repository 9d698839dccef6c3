import { type RefObject, useEffect, useState } from 'react';
import { CARD_RELOCATED } from '../card/cardHosts';

/**
 * Whether an element lies in the part of its list that is shown, or that many pixels above or below
 * it. It asks anew where its card has come to another list.
 */
export function useNearView(
  ref: RefObject<Element | null>,
  distance: number,
  enabled = true,
): boolean {
  const [isNear, setNear] = useState(!('IntersectionObserver' in window));

  useEffect(() => {
    const element = ref.current;
    if (!enabled || !element || !('IntersectionObserver' in window)) return;
    let observer: IntersectionObserver | undefined;
    const observe = () => {
      observer?.disconnect();
      observer = new IntersectionObserver(
        // Several reports may come at once, and the last is the one that still holds.
        (reports) => setNear(reports.at(-1)?.isIntersecting ?? false),
        { root: findList(element), rootMargin: `${distance}px 0px` },
      );
      observer.observe(element);
    };
    const follow = (event: Event) => {
      if ((event as CustomEvent<{ host: Element }>).detail.host.contains(element)) observe();
    };
    observe();
    window.addEventListener(CARD_RELOCATED, follow);
    return () => {
      observer?.disconnect();
      window.removeEventListener(CARD_RELOCATED, follow);
    };
  }, [ref, distance, enabled]);

  return isNear;
}

/** To ask each element around a card for its look would take long, and many cards come at once. */
const findList = (element: Element) =>
  element.closest('[data-scroll-axis]') ?? findScrollParent(element);

/** Null stands for the window, which scrolls for the page. */
export function findScrollParent(element: Element): Element | null {
  const parent = element.parentElement;
  if (!parent || parent === document.body) return null;
  if (/auto|scroll/.test(getComputedStyle(parent).overflowY)) return parent;
  return findScrollParent(parent);
}
