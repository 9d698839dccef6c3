import type { ComponentProps } from 'react';

/** A small thing to press. Its colours are classes, since records bring their own. */
export function Chip({ className = '', ...props }: ComponentProps<'button'>) {
  return <button type="button" className={`chip press ${className}`} {...props} />;
}
