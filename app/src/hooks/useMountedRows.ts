import { startTransition, useEffect, useRef, useState } from 'react';

const STEP = 40;
const MARGIN_PX = 1200;

/**
 * The number of rows of a long list to render: enough for the view at first, and more whenever the
 * user scrolls near the last one.
 */
export function useMountedRows(total: number, first: number | (() => number)) {
  const [count, setCount] = useState(first);
  const endRef = useRef<HTMLLIElement>(null);
  const isComplete = count >= total;

  useEffect(() => {
    const end = endRef.current;
    if (!end || isComplete) return;
    const observer = new IntersectionObserver(
      (entries) => {
        // A transition, so that scrolling and typing are not delayed by the new rows.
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
