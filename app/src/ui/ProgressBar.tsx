import type { ComponentProps } from 'react';

type ProgressBarProps = ComponentProps<'progress'> & { label: string };

/** Without a value it says that work goes on. Its text colour is the bar's colour. */
export function ProgressBar({ label, className = '', ...props }: ProgressBarProps) {
  return <progress aria-label={label} className={`progress ${className}`} {...props} />;
}
