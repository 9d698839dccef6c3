import { useLayoutEffect } from 'react';
import { afterPaint } from './afterPaint';

let locks = 0;
let position = { left: 0, top: 0 };
let release: (() => void) | undefined;

/** Keeps the page behind an overlay from scrolling until the last such overlay is closed. */
export function useBodyScrollLock(active = true) {
  useLayoutEffect(() => {
    if (!active) return;
    locks += 1;
    if (locks === 1) {
      position = { left: window.scrollX, top: window.scrollY };
      changeLock(lockUsed);
    }
    return () => {
      locks -= 1;
      if (locks === 0) unlock();
    };
  }, [active]);
}

function unlock() {
  changeLock(releaseUnused);
  // Reading the position at once would lay out the page while it is still being changed.
  queueMicrotask(() => {
    const { left, top } = position;
    if (!isFixed() && window.scrollX === left && window.scrollY === top) return;
    window.scrollTo({ left, top, behavior: 'instant' });
  });
}

/**
 * The browser goes through the whole page when it begins or ceases to scroll, so the frame that shows the
 * overlay, or the page without it, comes first.
 */
function changeLock(change: () => void) {
  if (isFixed()) change();
  else afterPaint(change);
}

function lockUsed() {
  if (locks > 0) release ??= lock();
}

function releaseUnused() {
  if (locks > 0) return;
  release?.();
  release = undefined;
}

/** On these devices, a finger scrolls the page even if its overflow is hidden. */
const isFixed = () =>
  /iPhone|iPad|iPod/.test(navigator.userAgent) ||
  (navigator.platform === 'MacIntel' && navigator.maxTouchPoints > 1);

function lock(): () => void {
  const { body, documentElement: root } = document;
  const scrollBar = window.innerWidth - root.clientWidth;
  const keepsItsPlace = getComputedStyle(root).scrollbarGutter.startsWith('stable');
  const releaseBody = setStyles(body, {
    overflow: 'hidden',
    ...(scrollBar > 0 &&
      !keepsItsPlace && {
        'padding-right': `calc(${getComputedStyle(body).paddingRight} + ${scrollBar}px)`,
      }),
    ...(isFixed() && {
      position: 'fixed',
      top: `${-position.top}px`,
      left: `${-position.left}px`,
      width: '100%',
    }),
  });
  const releaseRoot = setStyles(root, { overflow: 'hidden', 'overscroll-behavior': 'none' });
  return () => {
    releaseBody();
    releaseRoot();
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
