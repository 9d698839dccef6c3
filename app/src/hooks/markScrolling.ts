import type { UIEvent } from 'react';

const REST_MS = 120;
const timers = new WeakMap<HTMLElement, ReturnType<typeof setTimeout>>();

/**
 * For an area whose rows answer the mouse. Those that only pass under it must not begin to move and
 * fade, or the page is late with its next frame: while it scrolls, the area has `data-scrolling`.
 */
export function markScrolling({ currentTarget: area }: UIEvent<HTMLElement>) {
  clearTimeout(timers.get(area));
  area.dataset.scrolling = '';
  timers.set(
    area,
    setTimeout(() => delete area.dataset.scrolling, REST_MS),
  );
}
