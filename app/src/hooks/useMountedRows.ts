import { startTransition, useEffect, useRef, useState } from 'react';

const STEP = 40;
const MARGIN_PX = 1200;

/**
 * How many rows of a long list are on the page: as many as fit the view, and more whenever the last
 * of them comes near it.
 */
export function useMountedRows(total: number, first = STEP) {
  const [count, setCount] = useState(first);
  const endRef = useRef<HTMLLIElement>(null);
  const isComplete = count >= total;

  useEffect(() => {
    const end = endRef.current;
    if (!end || isComplete) return;
    const observer = new IntersectionObserver(
      (entries) => {
        // Whoever scrolls or types meanwhile goes first.
        if (entries.some((entry) => entry.isIntersecting)) {
          startTransition(() => setCount(count + STEP));
        }
      },
      { root: end.closest('[data-scroll-axis]'), rootMargin: `${MARGIN_PX}px 0px` },
    );
    observer.observe(end);
    return () => observer.disconnect();
  }, [count, isComplete]);

  return {
    count,
    endRef,
    isComplete,
    mountTo: (index: number) => setCount((count) => Math.max(count, index + STEP)),
  };
}
