import { useEffect, useEffectEvent } from 'react';
import { leaveDrafts } from '../storage/drafts';

/**
 * Calls `save` when the editor is removed or the page is left. This comes before the browser's
 * question whether to leave, which is only asked if something could not be saved.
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
