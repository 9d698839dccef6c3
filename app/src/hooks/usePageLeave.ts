import { useEffect } from 'react';
import { leaveDrafts } from '../storage/drafts';
import { useStableFunctions } from './useStableFunctions';

/**
 * Calls `save` when the editor is removed or the page is left.
 *
 * `lookAway` stores what was typed so far and leaves the editor as it is. It is called when the user looks at another
 * window or presses a control in mid-sentence, and before the browser's question whether to leave the page, which is only
 * asked if something could not be saved.
 */
export function usePageLeave(save: () => void, lookAway = () => {}) {
  // No effect event: the page may be left while React renders, when none can be called.
  const { leave, store } = useStableFunctions({ leave: save, store: lookAway });
  useEffect(() => {
    const hear = (event: Event) => {
      // Whoever is asked may stay, and a download leaves the page open.
      if (event.type === 'pagehide') leave();
      else store();
      leaveDrafts(event);
    };
    window.addEventListener('beforeunload', hear);
    window.addEventListener('pagehide', hear);
    window.addEventListener('blur', store);
    window.addEventListener('lookaway', store);
    return () => {
      window.removeEventListener('beforeunload', hear);
      window.removeEventListener('pagehide', hear);
      window.removeEventListener('blur', store);
      window.removeEventListener('lookaway', store);
      leave();
    };
  }, [leave, store]);
}
