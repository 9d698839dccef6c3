import { useEffect } from 'react';
import { leaveDrafts } from '../storage/drafts';
import { useStableFunctions } from './useStableFunctions';

/**
 * Calls `save` when the editor is removed or the page is left. This comes before the browser's
 * question whether to leave, which is only asked if something could not be saved.
 *
 * `lookAway` is called when the user looks at another window. It stores what was typed so far, for the other windows, and
 * leaves the editor as it is.
 */
export function usePageLeave(save: () => void, lookAway = () => {}) {
  // No effect event: the page may be left while React renders, when none can be called.
  const { leave, store } = useStableFunctions({ leave: save, store: lookAway });
  useEffect(() => {
    const hear = (event: Event) => {
      leave();
      leaveDrafts(event);
    };
    window.addEventListener('beforeunload', hear);
    window.addEventListener('pagehide', hear);
    window.addEventListener('blur', store);
    return () => {
      window.removeEventListener('beforeunload', hear);
      window.removeEventListener('pagehide', hear);
      window.removeEventListener('blur', store);
      leave();
    };
  }, [leave, store]);
}
