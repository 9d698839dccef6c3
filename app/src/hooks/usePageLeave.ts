import { useEffect, useEffectEvent } from 'react';
import { leaveDrafts } from '../storage/drafts';

/**
 * Saves what is written when its editor or the page goes away. That happens before the browser asks
 * whether to leave a page, too, since it asks only where something could not be saved.
 */
export function usePageLeave(save: () => void) {
  const leave = useEffectEvent(save);
  useEffect(() => {
    const hear = (event: Event) => {
      leave();
      leaveDrafts(event);
    };
    window.addEventListener('beforeunload', hear);
    window.addEventListener('pagehide', hear);
    return () => {
      window.removeEventListener('beforeunload', hear);
      window.removeEventListener('pagehide', hear);
      leave();
    };
  }, []);
}
