import type { KeyboardEvent } from 'react';
import { flushSync } from 'react-dom';

/** Ends an edit. Whoever works with the keyboard goes on where the text stands again. */
export function endByKey({ currentTarget }: KeyboardEvent, end: () => void) {
  const row = currentTarget.closest('li');
  flushSync(end);
  if (document.activeElement !== document.body) return;
  row?.querySelector<HTMLElement>('[data-row-start]')?.focus({ preventScroll: true });
}
