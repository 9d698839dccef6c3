import { useEffect, useRef, useState } from 'react';

const FIRST = 40;
const STEP = 40;
const MARGIN_PX = 1200;

/**
 * How many rows of a long list are on the page: as many as fit the view, and more whenever the last
 * of them comes near it.
 */
export function useMountedRows(total: number) {
  const [count, setCount] = useState(FIRST);
  const endRef = useRef<HTMLLIElement>(null);
  const isComplete = count >= total;

  useEffect(() => {
    const end = endRef.current;
    if (!end || isComplete) return;
    const observer = new IntersectionObserver(
      (entries) => {
        if (entries.some((entry) => entry.isIntersecting)) setCount(count + STEP);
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
