import type { KeyboardEvent } from 'react';
import { flushSync } from 'react-dom';

/** Ends an edit that was finished by a key, and focuses the text that takes the place of the editor. */
export function endByKey({ currentTarget }: KeyboardEvent, end: () => void) {
  const row = currentTarget.closest('li');
  flushSync(end);
  if (document.activeElement !== document.body) return;
  row?.querySelector<HTMLElement>('[data-row-start]')?.focus({ preventScroll: true });
}
