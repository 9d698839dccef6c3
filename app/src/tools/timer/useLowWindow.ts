import { useSyncExternalStore } from 'react';

/** Whether the window is lower than `height` in pixels. */
export function useLowWindow(height: number): boolean {
  return useSyncExternalStore(subscribe, () => window.innerHeight < height);
}

function subscribe(onChange: () => void) {
  window.addEventListener('resize', onChange);
  return () => window.removeEventListener('resize', onChange);
}
