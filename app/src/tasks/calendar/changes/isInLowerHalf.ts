/*
 * Tells whether the pointer of a drag is below the middle of the element that handles the event.
 */
import type { DragEvent } from 'react';

export function isInLowerHalf({ currentTarget, clientY }: DragEvent<HTMLElement>): boolean {
  const { top, height } = currentTarget.getBoundingClientRect();
  return clientY > top + height / 2;
}
