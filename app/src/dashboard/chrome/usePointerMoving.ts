/*
 * Derives one flag from pointer events and a single timer. Movement outside the cards sets the
 * flag, and 900 ms without more of it clears the flag, unless the pointer is on the list. Touch, a
 * blurred window and leaving the page clear it at once.
 */
import { type RefObject, useEffect, useState } from 'react';

const REST_MS = 900;

/** Whether the pointer is moving beside the cards or rests on the list. */
export function usePointerMoving(list: RefObject<HTMLElement | null>): boolean {
  const [isMoving, setMoving] = useState(false);

  useEffect(() => {
    let timer = 0;
    const stay = () => {
      clearTimeout(timer);
      timer = 0;
    };
    const hide = () => {
      stay();
      setMoving(false);
    };
    const hideSoon = () => {
      // A running timer is kept, so further movement over cards does not put off the hiding.
      // `stay` has to reset it to 0 before another can start.
      timer ||= window.setTimeout(hide, REST_MS);
    };
    const follow = ({ pointerType, target }: PointerEvent) => {
      const element = target as Element;
      if (pointerType === 'touch') return hide();
      if (element.closest('[data-dashboard-card]')) return hideSoon();
      stay();
      setMoving(true);
      if (!list.current?.contains(element)) hideSoon();
    };

    const listening = new AbortController();
    const options = { passive: true, signal: listening.signal };
    window.addEventListener('pointermove', follow, options);
    window.addEventListener('blur', hide, options);
    document.documentElement.addEventListener('pointerleave', hide, options);
    list.current?.addEventListener('pointerleave', hideSoon, options);
    return () => {
      stay();
      listening.abort();
    };
  }, [list]);

  return isMoving;
}
