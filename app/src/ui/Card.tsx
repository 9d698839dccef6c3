import type { ComponentProps } from 'react';

/** The classes of a card that fills the window. */
export const maximizedCardClass =
  'm-2 h-[calc(100%-1rem)] rounded-card shadow-popover ring-1 ring-line md:m-4 md:h-[calc(100%-2rem)]';

/** The surface of a module. Its content can adapt to its width by container queries. */
export function Card({ className = '', ...props }: ComponentProps<'section'>) {
  return <section className={`card hover-area @container ${className}`} {...props} />;
}
