import { useLayoutEffect, useRef, useState } from 'react';
import { useStableFunctions } from '../hooks/useStableFunctions';

/** In zen mode, only the cards are visible that the user has chosen for it. */
export function useZenMode() {
  const [isZen, setZen] = useState(false);
  const scrolledTo = useRef<number>(null);

  const { switchZen } = useStableFunctions({
    switchZen(next: boolean) {
      // Read before the header disappears, as the shorter page may scroll.
      if (next && !isZen) scrolledTo.current = window.scrollY;
      setZen(next);
    },
  });

  useLayoutEffect(() => {
    if (isZen || scrolledTo.current === null) return;
    window.scrollTo({ top: scrolledTo.current, behavior: 'instant' });
  }, [isZen]);

  return { isZen, switchZen };
}
