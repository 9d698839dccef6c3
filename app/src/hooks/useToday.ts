import { useSyncExternalStore } from 'react';
import { dateOnlyFromDate } from '../utils/dateUtils';

const MINUTE_MS = 60_000;
/** After the computer slept, timers are late. So these events also check the clock. */
const SIGNS_OF_USE = ['visibilitychange', 'focus', 'pointerover', 'keydown'];
const watchers = new Set<() => void>();
let timer: ReturnType<typeof setTimeout> | undefined;
let toldMinute = 0;

/** The local day as `YYYY-MM-DD`, also in a window that stays open over midnight. */
export const useToday = () => useSyncExternalStore(watch, readToday);

/** The number of whole minutes since 1970. */
export const useMinute = () => useSyncExternalStore(watch, readMinute);

const readToday = () => dateOnlyFromDate(new Date());
const readMinute = () => Math.floor(Date.now() / MINUTE_MS);

/** All components share one timer, since every note of a long list uses this. */
function watch(tell: () => void) {
  if (!watchers.size) {
    lookAtClock();
    for (const sign of SIGNS_OF_USE) window.addEventListener(sign, lookAtClock, true);
  }
  watchers.add(tell);
  return () => {
    watchers.delete(tell);
    if (watchers.size) return;
    clearTimeout(timer);
    for (const sign of SIGNS_OF_USE) window.removeEventListener(sign, lookAtClock, true);
  };
}

function lookAtClock() {
  clearTimeout(timer);
  timer = setTimeout(lookAtClock, MINUTE_MS - (Date.now() % MINUTE_MS));
  const minute = readMinute();
  if (minute === toldMinute) return;
  toldMinute = minute;
  for (const tell of watchers) tell();
}
