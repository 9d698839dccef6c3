import { useEffect, useRef, useState } from 'react';
import { useNearView } from './useNearView';

const AHEAD_PX = 1500;

/**
 * Loads the content of another site only when its card comes near the visible part of the list. From
 * then on it stays loaded.
 */
export function useLazyEmbed() {
  const ref = useRef<HTMLDivElement>(null);
  const [shouldLoad, setLoad] = useState(false);
  const isNear = useNearView(ref, AHEAD_PX, !shouldLoad);
  const [reserveSpace, setReserved] = useState(true);
  useEffect(() => {
    if (isNear) setLoad(true);
  }, [isNear]);

  useEffect(() => {
    const element = ref.current;
    if (!shouldLoad || !reserveSpace || !element) return;
    const look = () => element.querySelector('iframe') && setReserved(false);
    const changes = new MutationObserver(look);
    changes.observe(element, { childList: true, subtree: true });
    look();
    return () => changes.disconnect();
  }, [shouldLoad, reserveSpace]);

  return { ref, shouldLoad, reserveSpace };
}
