import { useEffect, useEffectEvent } from 'react';

type Listening = { isActive?: boolean; target?: Window | Document; capture?: boolean };

/** Calls `press` for every key that is pressed in the window. The document hears each key first. */
export function useKeyDown(
  press: (event: KeyboardEvent) => void,
  { isActive = true, target = window, capture = false }: Listening = {},
) {
  const pressLatest = useEffectEvent(press);
  useEffect(() => {
    if (!isActive) return;
    const hear = (event: Event) => pressLatest(event as KeyboardEvent);
    target.addEventListener('keydown', hear, capture);
    return () => target.removeEventListener('keydown', hear, capture);
  }, [isActive, target, capture]);
}
