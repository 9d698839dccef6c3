/*
 * Hands each caller a function that clears the timer it has started, so no timer id leaves the
 * clock.
 */
import type { Clock } from './desktopRuntime';

/** The machine's own time. */
export const systemClock: Clock = {
  now: Date.now,
  after(milliseconds, run) {
    const timer = setTimeout(run, milliseconds);
    return () => clearTimeout(timer);
  },
  every(milliseconds, run) {
    const timer = setInterval(run, milliseconds);
    return () => clearInterval(timer);
  },
};
