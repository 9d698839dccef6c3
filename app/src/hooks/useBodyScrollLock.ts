import { useLayoutEffect } from 'react';

let locks = 0;
let unlock = () => {};

/** Keeps the page behind an overlay from scrolling until the last such overlay is closed. */
export function useBodyScrollLock(active = true) {
  useLayoutEffect(() => {
    if (!active) return;
    if (locks === 0) unlock = lock();
    locks += 1;
    return () => {
      locks -= 1;
      if (locks === 0) unlock();
    };
  }, [active]);
}

function lock(): () => void {
  const { body, documentElement: root } = document;
  const { scrollX, scrollY } = window;
  const scrollBar = window.innerWidth - root.clientWidth;
  const keepsItsPlace = getComputedStyle(root).scrollbarGutter.startsWith('stable');
  // On these devices, a finger scrolls the page even if its overflow is hidden.
  const isFixed =
    /iPhone|iPad|iPod/.test(navigator.userAgent) ||
    (navigator.platform === 'MacIntel' && navigator.maxTouchPoints > 1);

  const releaseBody = setStyles(body, {
    overflow: 'hidden',
    ...(scrollBar > 0 &&
      !keepsItsPlace && {
        'padding-right': `calc(${getComputedStyle(body).paddingRight} + ${scrollBar}px)`,
      }),
    ...(isFixed && {
      position: 'fixed',
      top: `${-scrollY}px`,
      left: `${-scrollX}px`,
      width: '100%',
    }),
  });
  const releaseRoot = setStyles(root, { overflow: 'hidden', 'overscroll-behavior': 'none' });

  return () => {
    releaseBody();
    releaseRoot();
    // Reading the position at once would lay out the page while it is still being changed.
    queueMicrotask(() => {
      if (!isFixed && window.scrollX === scrollX && window.scrollY === scrollY) return;
      const jump = setStyles(root, { 'scroll-behavior': 'auto' });
      window.scrollTo(scrollX, scrollY);
      jump();
    });
  };
}

/** Returns a function that restores the former styles. */
function setStyles({ style }: HTMLElement, styles: Record<string, string>): () => void {
  const former = Object.keys(styles).map((name) => [name, style.getPropertyValue(name)] as const);
  for (const [name, value] of Object.entries(styles)) style.setProperty(name, value);
  return () => {
    for (const [name, value] of former) style.setProperty(name, value);
  };
}
