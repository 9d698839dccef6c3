import type { ReactNode } from 'react';
import { createPortal } from 'react-dom';

/**
 * Shows its children at the end of the page. In React they still belong to the card, which gets
 * their events.
 */
export function BodyPortal({ children }: { children: ReactNode }) {
  return createPortal(children, document.body);
}
