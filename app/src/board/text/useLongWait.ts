import { useEffect, useState } from 'react';

const PATIENCE_MS = 180;

/** True once a wait is worth showing: what is over sooner comes without a flicker before it. */
export function useLongWait(): boolean {
  const [isLong, setLong] = useState(false);
  useEffect(() => {
    const timer = setTimeout(setLong, PATIENCE_MS, true);
    return () => clearTimeout(timer);
  }, []);
  return isLong;
}
