import { useEffectEvent, useLayoutEffect } from 'react';

const LONGEST_TIMEOUT = 2 ** 31 - 1;

export const SECOND = 1000;
export const MINUTE = 60_000;

/**
 * Calls at once, and then whenever a whole second or minute is left until the end, so that all
 * windows count together. Without an end it keeps to the clock, and rests while the page is hidden.
 */
export function useBeat(onBeat: () => void, endTime: number | null, every: number | null) {
  const call = useEffectEvent(onBeat);

  useLayoutEffect(() => {
    if (every === null) return;
    let next = 0;
    const beat = () => {
      window.clearTimeout(next);
      const late = (((Date.now() - (endTime ?? 0)) % every) + every) % every;
      if (!document.hidden || endTime !== null) next = window.setTimeout(beat, every - late);
      call();
    };
    beat();

    // Browsers hold back a hidden page's repeated timers for up to a minute, but not a single one.
    const left = endTime === null ? LONGEST_TIMEOUT : endTime - Date.now();
    const end = window.setTimeout(beat, Math.min(left, LONGEST_TIMEOUT));
    // After a sleep the timers may still wait. Firefox wakes the page even while a screen renders,
    // whenever that waits for page storage.
    const wake = () => {
      window.clearTimeout(next);
      next = window.setTimeout(beat);
    };
    const wakes = ['visibilitychange', 'focus'];
    for (const type of wakes) window.addEventListener(type, wake);
    return () => {
      window.clearTimeout(next);
      window.clearTimeout(end);
      for (const type of wakes) window.removeEventListener(type, wake);
    };
  }, [endTime, every]);
}
