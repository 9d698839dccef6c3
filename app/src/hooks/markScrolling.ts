import type { UIEvent } from 'react';

const REST_MS = 120;
const timers = new WeakMap<HTMLElement, ReturnType<typeof setTimeout>>();

/**
 * Marks an area with `data-rows-moving` while it scrolls. Its rows then skip their hover effects, as
 * these would delay the next frame when rows pass below the pointer.
 */
export function markScrolling({ currentTarget: area }: UIEvent<HTMLElement>) {
  clearTimeout(timers.get(area));
  area.dataset.rowsMoving = '';
  timers.set(
    area,
    setTimeout(() => delete area.dataset.rowsMoving, REST_MS),
  );
}
