/*
 * Follows the caret in one element and scrolls first that element, then its nearest scrolling
 * ancestor. The hook keeps one watcher for as long as the element stays the same. Events and new
 * dependencies only ask the watcher for an update, which measures in the next animation frame.
 * While it runs, the ancestor has extra bottom padding as high as the keyboard, so that even its
 * last line can be scrolled above it.
 */
import { type RefObject, useLayoutEffect, useRef } from 'react';
import { type CaretRect, getCaretRect } from './getCaretRect';
import { scrollsVertically } from './scrollsVertically';

const ABOVE = 12;
const BELOW = 16;

/** Scrolls so that the line with the caret stays visible, even above an on-screen keyboard. */
export function useKeepCaretVisible(
  elementRef: RefObject<HTMLElement | null>,
  enabled: boolean,
  dependency?: unknown,
) {
  const watch = useRef<ReturnType<typeof watchCaret>>(null);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new `dependency` means that the caret may have moved.
  useLayoutEffect(() => {
    const element = enabled ? elementRef.current : null;
    // The old watcher must stop before a new one starts, which would otherwise take the enlarged
    // padding for the original one.
    if (watch.current && watch.current.element !== element) {
      watch.current.stop();
      watch.current = null;
    }
    if (element) watch.current ??= watchCaret(element);
    watch.current?.update();
  }, [elementRef, enabled, dependency]);

  // Separate from the effect above, where a cleanup would also run whenever `dependency` changes.
  useLayoutEffect(
    () => () => {
      watch.current?.stop();
      watch.current = null;
    },
    [],
  );
}

function watchCaret(element: HTMLElement) {
  const container = scrollContainerOf(element);
  const formerPadding = container.style.paddingBottom;
  // Read once, before the keyboard's height is added, so that repeated updates don't add up.
  const padding = Number.parseFloat(getComputedStyle(container).paddingBottom);
  const listeners = new AbortController();
  let frame = 0;

  const update = () => {
    // Several events before the next frame lead to one measurement.
    cancelAnimationFrame(frame);
    frame = requestAnimationFrame(() => {
      if (document.activeElement === element) showCaret(element, container, padding);
    });
  };
  const listen = (target: EventTarget | null, ...types: string[]) => {
    for (const type of types) {
      target?.addEventListener(type, update, { signal: listeners.signal });
    }
  };
  listen(element, 'focus', 'input', 'keyup');
  listen(document, 'selectionchange');
  listen(window, 'resize');
  listen(window.visualViewport, 'resize', 'scroll');

  return {
    element,
    update,
    stop() {
      listeners.abort();
      cancelAnimationFrame(frame);
      container.style.paddingBottom = formerPadding;
    },
  };
}

function scrollContainerOf(element: HTMLElement): HTMLElement {
  for (let box = element.parentElement; box && box !== document.body; box = box.parentElement) {
    if (/auto|scroll/.test(getComputedStyle(box).overflowY)) return box;
  }
  return document.documentElement;
}

function showCaret(element: HTMLElement, container: HTMLElement, padding: number) {
  const { height, offsetTop } = window.visualViewport ?? { height: innerHeight, offsetTop: 0 };
  // With a window of 800 px, of which 500 px are visible from 100 px on, 200 px are covered.
  const keyboard = Math.max(0, innerHeight - height - offsetTop);
  container.style.paddingBottom = `${padding + keyboard}px`;

  const caret = getCaretRect(element);
  if (scrollsVertically(element)) {
    const top = element.getBoundingClientRect().top + element.clientTop;
    const bottom = top + element.clientHeight;
    const before = element.scrollTop;
    element.scrollTop += overshoot(caret, top, bottom);
    // The browser limits `scrollTop` to its range, so the distance really moved is measured. The
    // caret is then cut to the visible part of the element.
    const moved = element.scrollTop - before;
    caret.top = Math.max(top, caret.top - moved);
    caret.bottom = Math.min(bottom, caret.bottom - moved);
  }
  const isPage = container === document.documentElement;
  // The root element's own box moves as the page scrolls, so the window's edges are used.
  const box = isPage ? { top: 0, bottom: innerHeight } : container.getBoundingClientRect();
  const top = Math.max(offsetTop, box.top) + ABOVE;
  const bottom = Math.min(offsetTop + height, box.bottom) - BELOW;
  container.scrollTop += overshoot(caret, top, bottom);
}

/** How far to scroll to bring the caret between two heights. */
function overshoot(caret: CaretRect, top: number, bottom: number): number {
  // A caret from 370 to 392 with a bottom of 384 gives 8. One that starts 10 px above the top
  // gives -10, and one in between gives 0.
  return caret.bottom > bottom ? caret.bottom - bottom : Math.min(0, caret.top - top);
}
