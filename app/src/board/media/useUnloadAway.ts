import { type RefObject, useEffect, useEffectEvent } from 'react';
import { useNearView } from './useNearView';

/** A frame that is of no use is unloaded after this time out of sight. */
export const EMBED_RECLAIM_DELAY_MS = 15_000;
const KEPT_PX = 2000;

/** Gives the memory of an idle frame back while it is far away. Answers whether it is near. */
export function useUnloadAway(
  ref: RefObject<Element | null>,
  isIdle: boolean,
  onUnload: () => void,
  /** Most cards only show a cover, and need not be watched. */
  enabled = true,
): boolean {
  const isNear = useNearView(ref, KEPT_PX, enabled);
  const unload = useEffectEvent(() => {
    // Whoever is in it with the keyboard would lose the place.
    if (!ref.current?.contains(document.activeElement)) onUnload();
  });
  useEffect(() => {
    if (!isIdle || isNear) return;
    const timer = setInterval(unload, EMBED_RECLAIM_DELAY_MS);
    return () => clearInterval(timer);
  }, [isIdle, isNear]);
  return isNear;
}
