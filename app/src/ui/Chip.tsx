import type { ComponentProps } from 'react';

/** A small button. Its colours are given as classes, since stored records hold such classes. */
export function Chip({ className = '', ...props }: ComponentProps<'button'>) {
  return <button type="button" className={`chip press ${className}`} {...props} />;
}
