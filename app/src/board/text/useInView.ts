import { useEffect, useRef, useState } from 'react';

type InViewOptions = {
  /** The scrolling element. Null stands for the window. */
  root?: Element | null;
  rootMargin?: string;
  threshold?: number;
  /** An element that isn't observed counts as visible. */
  enabled?: boolean;
};

/** Whether an element is visible, or within 400 pixels of it. */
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
      // Several reports may arrive together. Only the last one is still true.
      (reports) => setSeen(reports.at(-1)?.isIntersecting ?? false),
      { root, rootMargin, threshold },
    );
    observer.observe(element);
    return () => observer.disconnect();
  }, [isWatched, root, rootMargin, threshold]);

  return { ref, inView: !isWatched || isSeen };
}
