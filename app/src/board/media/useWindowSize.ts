import { useEffect, useEffectEvent } from 'react';

type WindowSize = { width: number; height: number };

export function getWindowSize(): WindowSize {
  return { width: window.innerWidth, height: window.innerHeight };
}

/** Calls `onSize` when mounted and whenever the window is resized. */
export function useWindowSize(onSize: (size: WindowSize) => void) {
  const tell = useEffectEvent(() => {
    // The size of the full screen, while a player fills it, is not the size of the window.
    if (!document.fullscreenElement) onSize(getWindowSize());
  });
  useEffect(() => {
    tell();
    window.addEventListener('resize', tell);
    return () => window.removeEventListener('resize', tell);
  }, []);
}
