import { useLayoutEffect, useRef, useState } from 'react';
import { useStableFunctions } from '../hooks/useStableFunctions';

/** While zen mode is on, only the cards stay that the user chose for it. */
export function useZenMode() {
  const [isZen, setZen] = useState(false);
  const scrolledTo = useRef<number>(null);

  const { switchZen } = useStableFunctions({
    switchZen(next: boolean) {
      // Once the header is gone, the page may be too short to tell.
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
