import { useEffectEvent, useLayoutEffect } from 'react';

const LONGEST_TIMEOUT = 2 ** 31 - 1;

export const SECOND = 1000;
export const MINUTE = 60_000;

/**
 * Calls `onBeat` now and whenever a whole second or minute is left until the end, so that all
 * windows count together. Without an end, it follows the clock, and stops while the page is hidden.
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

    // Browsers delay repeated timers of a hidden page by up to a minute, but not a single long one.
    const left = endTime === null ? LONGEST_TIMEOUT : endTime - Date.now();
    const end = window.setTimeout(beat, Math.min(left, LONGEST_TIMEOUT));
    // Timers may be late after a sleep, so the page also checks when it is used again. It does so a
    // moment later, as Firefox fires these events even during a render that reads page storage.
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
