import type { ComponentProps } from 'react';

type ProgressBarProps = ComponentProps<'progress'> & { label: string };

/** Without a value, it only shows that work goes on. The bar has the text colour of its classes. */
export function ProgressBar({ label, className = '', ...props }: ProgressBarProps) {
  return <progress aria-label={label} className={`progress ${className}`} {...props} />;
}
