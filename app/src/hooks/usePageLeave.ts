import { useEffect } from 'react';
import { leaveDrafts } from '../storage/drafts';
import { useStableFunctions } from './useStableFunctions';

/**
 * Calls `save` when the editor is removed or the page is left. This comes before the browser's
 * question whether to leave, which is only asked if something could not be saved.
 */
export function usePageLeave(save: () => void) {
  // No effect event: the page may be left while React renders, when none can be called.
  const { leave } = useStableFunctions({ leave: save });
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
  }, [leave]);
}
