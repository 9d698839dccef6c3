import { useEffect, useEffectEvent } from 'react';

type WindowSize = { width: number; height: number };

export function getWindowSize(): WindowSize {
  return { width: window.innerWidth, height: window.innerHeight };
}

/** Calls back at first and with each new size of the window. */
export function useWindowSize(onSize: (size: WindowSize) => void) {
  const tell = useEffectEvent(() => {
    // A player that fills the screen makes the window another size for a while.
    if (!document.fullscreenElement) onSize(getWindowSize());
  });
  useEffect(() => {
    tell();
    window.addEventListener('resize', tell);
    return () => window.removeEventListener('resize', tell);
  }, []);
}
