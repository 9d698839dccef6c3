import { useEffect, useRef, useState } from 'react';

/** Zen mode with the button that leaves it, which has the focus whenever the mode has changed. */
export function useStandaloneZen() {
  const [isZen, setZen] = useState(false);
  const button = useRef<HTMLButtonElement>(null);
  const shown = useRef(isZen);

  useEffect(() => {
    if (shown.current === isZen) return;
    shown.current = isZen;
    button.current?.focus();
  }, [isZen]);

  useEffect(() => {
    if (!isZen) return;
    const leave = (event: KeyboardEvent) => {
      if (event.key === 'Escape' && !event.defaultPrevented) setZen(false);
    };
    window.addEventListener('keydown', leave);
    return () => window.removeEventListener('keydown', leave);
  }, [isZen]);

  return [isZen, () => setZen((isZen) => !isZen), button] as const;
}
