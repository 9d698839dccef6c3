import { type RefObject, useEffect, useEffectEvent } from 'react';
import { useNearView } from './useNearView';

/** How long an idle frame must be out of sight before it is unloaded. */
export const EMBED_RECLAIM_DELAY_MS = 15_000;
const KEPT_PX = 2000;

/** Unloads an idle frame while it is far out of sight. Returns whether it is near. */
export function useUnloadAway(
  ref: RefObject<Element | null>,
  isIdle: boolean,
  onUnload: () => void,
  /** False for cards that only show a cover and so need no observer. */
  enabled = true,
): boolean {
  const isNear = useNearView(ref, KEPT_PX, enabled);
  const unload = useEffectEvent(() => {
    // A frame that has the keyboard focus would lose it.
    if (!ref.current?.contains(document.activeElement)) onUnload();
  });
  useEffect(() => {
    if (!isIdle || isNear) return;
    const timer = setInterval(unload, EMBED_RECLAIM_DELAY_MS);
    return () => clearInterval(timer);
  }, [isIdle, isNear]);
  return isNear;
}
