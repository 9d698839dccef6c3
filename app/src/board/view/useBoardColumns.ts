import { type RefObject, useLayoutEffect, useState } from 'react';
import { getBoardColumnCount } from './getBoardColumnCount';

/** How many columns fit into the board, or into the window while the board fills it. */
export function useBoardColumns(
  ref: RefObject<HTMLElement | null>,
  isFullscreen: boolean,
  isTouchDevice: boolean,
): number {
  const [inBoard, setInBoard] = useState(1);
  const [inWindow, setInWindow] = useState(countInWindow);

  useLayoutEffect(() => {
    const element = ref.current;
    if (!element) return;
    const measure = () => {
      // The board has no width while its large view is open. The number of columns then stays as it
      // was.
      const width = element.offsetWidth;
      if (width) setInBoard(getBoardColumnCount(width, false, isTouchDevice));
    };
    measure();
    const sizes = new ResizeObserver(measure);
    sizes.observe(element);
    return () => sizes.disconnect();
  }, [ref, isTouchDevice]);

  useLayoutEffect(() => {
    const measure = () => setInWindow(countInWindow);
    window.addEventListener('resize', measure);
    return () => window.removeEventListener('resize', measure);
  }, []);

  return isFullscreen ? inWindow : inBoard;
}

const countInWindow = () => getBoardColumnCount(window.innerWidth, true);
