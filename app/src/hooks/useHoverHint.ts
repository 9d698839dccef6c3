/*
 * Keeps a single hint and a single timer, so that a new request replaces the one before, whether
 * that is shown or still waiting. Crossing the media query or unmounting cancels the timer as
 * well.
 */
import { useEffect, useRef, useState } from 'react';
import { isTouchOrNarrowViewport, TOUCH_OR_NARROW } from './isTouchOrNarrowViewport';

const DELAY_MS = 1000;

/** Shows one hint at a time, and none on touch or narrow screens. */
export function useHoverHint<Value>() {
  const [hint, setHint] = useState<Value | null>(null);
  const timer = useRef(0);

  const showNow = (value: Value | null) => {
    clearTimeout(timer.current);
    // Checked when the hint is due, not only when it is asked for.
    setHint(isTouchOrNarrowViewport() ? null : value);
  };
  const showAfterDelay = (value: Value | null) => {
    showNow(null);
    timer.current = window.setTimeout(showNow, DELAY_MS, value);
  };

  useEffect(() => {
    const screen = matchMedia(TOUCH_OR_NARROW);
    const hide = () => {
      clearTimeout(timer.current);
      setHint(null);
    };
    screen.addEventListener('change', hide);
    return () => {
      screen.removeEventListener('change', hide);
      clearTimeout(timer.current);
    };
  }, []);

  return [hint, showNow, showAfterDelay] as const;
}
