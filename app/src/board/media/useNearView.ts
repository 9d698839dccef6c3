import { type RefObject, useEffect, useState } from 'react';
import { CARD_RELOCATED } from '../card/cardHosts';

/**
 * Whether an element is in the visible part of its list, or no more than `distance` pixels above or
 * below it. When its card moves to another list, that list is observed.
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
        // Several reports may arrive together. Only the last one is still true.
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

/**
 * Reading the computed style of each parent is slow when many cards appear at once, so lists are found
 * by their attribute first.
 */
const findList = (element: Element) =>
  element.closest('[data-scroll-axis]') ?? findScrollParent(element);

/** Null stands for the window itself. */
export function findScrollParent(element: Element): Element | null {
  const parent = element.parentElement;
  if (!parent || parent === document.body) return null;
  if (/auto|scroll/.test(getComputedStyle(parent).overflowY)) return parent;
  return findScrollParent(parent);
}
