import { useEffect, useEffectEvent } from 'react';

/** Calls `press` for every key that is pressed in the window. */
export function useKeyDown(press: (event: KeyboardEvent) => void, capture?: boolean) {
  const pressLatest = useEffectEvent(press);
  useEffect(() => {
    window.addEventListener('keydown', pressLatest, capture);
    return () => window.removeEventListener('keydown', pressLatest, capture);
  }, [capture]);
}
