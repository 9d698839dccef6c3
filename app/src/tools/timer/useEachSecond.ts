import { useEffectEvent, useLayoutEffect } from 'react';

const LONGEST_TIMEOUT = 2 ** 31 - 1;

/**
 * Calls at once, and then whenever the seconds until the end change, so that all windows count
 * together. Without an end nothing happens while the page is hidden.
 */
export function useEachSecond(onSecond: () => void, endTime: number | null, isOn = true) {
  const call = useEffectEvent(onSecond);

  useLayoutEffect(() => {
    if (!isOn) return;
    let next = 0;
    const beat = () => {
      window.clearTimeout(next);
      const late = (((Date.now() - (endTime ?? 0)) % 1000) + 1000) % 1000;
      if (!document.hidden || endTime !== null) next = window.setTimeout(beat, 1000 - late);
      call();
    };
    beat();

    // Browsers hold back a hidden page's repeated timers for up to a minute, but not a single one.
    const left = endTime === null ? LONGEST_TIMEOUT : endTime - Date.now();
    const end = window.setTimeout(beat, Math.min(left, LONGEST_TIMEOUT));
    // After a sleep the timers may still wait.
    const wakes = ['visibilitychange', 'focus'];
    for (const type of wakes) window.addEventListener(type, beat);
    return () => {
      window.clearTimeout(next);
      window.clearTimeout(end);
      for (const type of wakes) window.removeEventListener(type, beat);
    };
  }, [endTime, isOn]);
}
