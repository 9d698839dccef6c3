import { useEffect, useEffectEvent } from 'react';

type KeyOptions = {
  /**
   * Each key reaches the page's body first, then the document, then the window. Who hears it earlier can
   * use it and call `preventDefault`.
   */
  target?: EventTarget;
  /** Hears a key before the focused field gets it. */
  capture?: boolean;
  isOn?: boolean;
};

/** Calls `press` for every key that is pressed in the window. */
export function useKeyDown(
  press: (event: KeyboardEvent) => void,
  { target, capture = false, isOn = true }: KeyOptions = {},
) {
  const pressLatest = useEffectEvent(press);
  useEffect(() => {
    if (!isOn) return;
    const hear = (event: Event) => pressLatest(event as KeyboardEvent);
    const place = target ?? window;
    place.addEventListener('keydown', hear, capture);
    return () => place.removeEventListener('keydown', hear, capture);
  }, [target, capture, isOn]);
}
