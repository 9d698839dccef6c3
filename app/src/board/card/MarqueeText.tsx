import { type ReactNode, useEffect, useRef, useState } from 'react';

const PIXELS_PER_SECOND = 30;
const PAUSE_MS = 800;

/**
 * A text in a single line. If it is too long, it moves while it or the link around it is hovered or
 * focused.
 */
export function MarqueeText({ children }: { children: ReactNode }) {
  const [isActive, setActive] = useState(false);
  const box = useRef<HTMLSpanElement>(null);
  const line = useRef<HTMLSpanElement>(null);

  useEffect(() => {
    const trigger: HTMLElement | null = box.current?.closest('a') ?? box.current;
    if (!trigger) return;
    const follow = () => setActive(trigger.matches(':hover, :focus-within'));
    const types = ['pointerenter', 'pointerleave', 'focusin', 'focusout'];
    for (const type of types) trigger.addEventListener(type, follow);
    return () => {
      for (const type of types) trigger.removeEventListener(type, follow);
    };
  }, []);

  useEffect(() => {
    if (isActive && box.current && line.current) return scroll(box.current, line.current);
  }, [isActive]);

  return (
    <span ref={box} className="overflow-scroll-title block truncate">
      {/* Only an inline element can be cut off with dots, and only a block can move. */}
      <span ref={line} className="in-data-scrolling:inline-block">
        {children}
      </span>
    </span>
  );
}

/**
 * Moves the line to and fro or, if the user prefers less motion, lets them scroll it. The returned
 * function ends that.
 */
function scroll(box: HTMLElement, line: HTMLElement): () => void {
  const stillness = matchMedia('(prefers-reduced-motion: reduce)');
  let animation: Animation | undefined;
  const stop = () => {
    animation?.cancel();
    delete box.dataset.scrolling;
    box.style.overflowX = '';
    box.scrollLeft = 0;
  };
  const start = () => {
    stop();
    const hidden = box.scrollWidth - box.clientWidth;
    if (hidden <= 1) return;
    box.dataset.scrolling = '';
    if (stillness.matches) {
      box.style.overflowX = 'auto';
      return;
    }
    const travel = (hidden / PIXELS_PER_SECOND) * 1000;
    const duration = 2 * (travel + PAUSE_MS);
    const away = { transform: `translateX(${-hidden}px)` };
    animation = line.animate(
      [
        { transform: 'none' },
        { transform: 'none', offset: PAUSE_MS / duration },
        { ...away, offset: (PAUSE_MS + travel) / duration },
        { ...away, offset: (2 * PAUSE_MS + travel) / duration },
        { transform: 'none' },
      ],
      { duration, iterations: Number.POSITIVE_INFINITY },
    );
  };
  const sizes = new ResizeObserver(start);
  sizes.observe(box);
  stillness.addEventListener('change', start);
  return () => {
    sizes.disconnect();
    stillness.removeEventListener('change', start);
    stop();
  };
}
