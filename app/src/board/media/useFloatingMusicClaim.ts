import { useCallback, useEffect, useState } from 'react';
import type { FloatingMusic } from '../cardProps';

const CLAIMED = 'board:floating-music-claim';

/**
 * The floating music of this board. When another board of the same window opens its own, this one ends.
 */
export function useFloatingMusicClaim() {
  const [music, setMusic] = useState<FloatingMusic | null>(null);
  const [owner] = useState(() => ({}));

  useEffect(() => {
    const yieldToOthers = (event: Event) => {
      if ((event as CustomEvent<unknown>).detail !== owner) setMusic(null);
    };
    window.addEventListener(CLAIMED, yieldToOthers);
    return () => window.removeEventListener(CLAIMED, yieldToOthers);
  }, [owner]);

  const claim = useCallback(
    (next: FloatingMusic | null) => {
      if (next) window.dispatchEvent(new CustomEvent(CLAIMED, { detail: owner }));
      setMusic(next);
    },
    [owner],
  );
  return [music, claim] as const;
}
