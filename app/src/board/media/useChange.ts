import { useEffect, useEffectEvent, useRef } from 'react';

/** Calls back whenever a value is another one than before. The first one is no change. */
export function useChange(value: unknown, onChange: () => void) {
  const seen = useRef(value);
  const tell = useEffectEvent(onChange);
  useEffect(() => {
    if (Object.is(seen.current, value)) return;
    seen.current = value;
    tell();
  }, [value]);
}
