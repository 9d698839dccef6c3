import { useLayoutEffect, useState } from 'react';
import { getTabletSafariClass } from '../../hooks/getTabletSafariClass';

/** Marks the page if large blurs and shadows would stutter on this device, and returns whether so. */
export function useReducedEffects(): boolean {
  const [className] = useState(() => {
    const { userAgent, platform, maxTouchPoints } = navigator;
    const { innerWidth, innerHeight } = window;
    return getTabletSafariClass({ userAgent, platform, maxTouchPoints, innerWidth, innerHeight });
  });
  useLayoutEffect(() => {
    if (!className) return;
    document.documentElement.classList.add(className);
    return () => document.documentElement.classList.remove(className);
  }, [className]);
  return className !== '';
}
