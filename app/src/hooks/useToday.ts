import { useSyncExternalStore } from 'react';
import { dateOnlyFromDate } from '../utils/dateUtils';

const CHECK_MS = 60_000;
const watchers = new Set<() => void>();
let timer: ReturnType<typeof setInterval> | undefined;

/** The local day as `YYYY-MM-DD`, also in a window that stays open over midnight. */
export const useToday = () => useSyncExternalStore(watch, readToday);

const readToday = () => dateOnlyFromDate(new Date());

/** Every note of a long list watches, so they share one timer. */
function watch(tell: () => void) {
  if (!watchers.size) timer = setInterval(tellAll, CHECK_MS);
  watchers.add(tell);
  return () => {
    watchers.delete(tell);
    if (!watchers.size) clearInterval(timer);
  };
}

function tellAll() {
  for (const tell of watchers) tell();
}
