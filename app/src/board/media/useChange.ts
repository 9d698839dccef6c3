import { useEffect, useEffectEvent, useRef } from 'react';

/**
 * Calls `onChange` whenever the value differs from the previous render's, but not for the first value.
 */
export function useChange(value: unknown, onChange: () => void) {
  const seen = useRef(value);
  const tell = useEffectEvent(onChange);
  useEffect(() => {
    if (Object.is(seen.current, value)) return;
    seen.current = value;
    tell();
  }, [value]);
}
