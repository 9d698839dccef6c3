import type { ComponentProps } from 'react';

/** Goes with the card that fills the window. */
export const maximizedCardClass =
  'm-2 h-[calc(100%-1rem)] rounded-card shadow-popover ring-1 ring-line md:m-4 md:h-[calc(100%-2rem)]';

/** The paper a module lies on. It measures itself: what is inside adapts with container queries. */
export function Card({ className = '', ...props }: ComponentProps<'section'>) {
  return <section className={`card hover-area @container ${className}`} {...props} />;
}
