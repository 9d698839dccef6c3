import { useCallback, useEffect, useRef, useState } from 'react';

const FLASH_MS = 2000;

/** Marks one item for a moment, for example the task that was just copied. */
export function useFlashId<Id>() {
  const [id, setId] = useState<Id | null>(null);
  const timer = useRef(0);
  useEffect(() => () => clearTimeout(timer.current), []);

  const flash = useCallback((next: Id) => {
    clearTimeout(timer.current);
    setId(next);
    timer.current = window.setTimeout(setId, FLASH_MS, null);
  }, []);
  return [id, flash] as const;
}
