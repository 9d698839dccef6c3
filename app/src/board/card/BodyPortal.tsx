import type { ReactNode } from 'react';
import { createPortal } from 'react-dom';

/** To the components around it, what is shown here still belongs to the card. */
export function BodyPortal({ children }: { children: ReactNode }) {
  return createPortal(children, document.body);
}
