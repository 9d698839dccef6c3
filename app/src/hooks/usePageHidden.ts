import { useSyncExternalStore } from 'react';

/** Whether nobody can see the page, as behind another tab. What only serves the eye then rests. */
export function usePageHidden(): boolean {
  return useSyncExternalStore(subscribe, () => document.hidden);
}

function subscribe(onChange: () => void) {
  document.addEventListener('visibilitychange', onChange);
  return () => document.removeEventListener('visibilitychange', onChange);
}
