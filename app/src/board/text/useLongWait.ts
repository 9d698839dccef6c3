import { useEffect, useState } from 'react';

const PATIENCE_MS = 180;

/**
 * True after a short while. What loads sooner is shown without a placeholder, which would only flicker.
 */
export function useLongWait(): boolean {
  const [isLong, setLong] = useState(false);
  useEffect(() => {
    const timer = setTimeout(setLong, PATIENCE_MS, true);
    return () => clearTimeout(timer);
  }, []);
  return isLong;
}
