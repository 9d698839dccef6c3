import { useEffect, useRef, useState } from 'react';

type InViewOptions = {
  /** The window without one. */
  root?: Element | null;
  rootMargin?: string;
  threshold?: number;
  /** What is not watched counts as seen. */
  enabled?: boolean;
};

/** Whether an element is in the window or soon will be. */
export function useInView<Target extends Element = HTMLDivElement>({
  root = null,
  rootMargin = '400px',
  threshold = 0.01,
  enabled = true,
}: InViewOptions = {}) {
  const ref = useRef<Target>(null);
  const [isSeen, setSeen] = useState(false);
  const isWatched = enabled && 'IntersectionObserver' in window;

  useEffect(() => {
    const element = ref.current;
    if (!isWatched || !element) return;
    const observer = new IntersectionObserver(
      // Several reports may come at once, and the last is the one that still holds.
      (reports) => setSeen(reports.at(-1)?.isIntersecting ?? false),
      { root, rootMargin, threshold },
    );
    observer.observe(element);
    return () => observer.disconnect();
  }, [isWatched, root, rootMargin, threshold]);

  return { ref, inView: !isWatched || isSeen };
}
