import type { ComponentProps } from 'react';

type InlineFieldProps = ComponentProps<'input'> & { 'aria-label': string };

/** Takes the place of a title while it is edited: the same letters on a line. */
export function InlineField({ className = '', ...props }: InlineFieldProps) {
  return (
    <input
      className={`ph-no-capture w-full min-w-0 border-line-strong border-b bg-transparent py-1 text-ink outline-hidden transition placeholder:text-muted focus:border-accent focus:shadow-[0_1px_var(--accent)] coarse:min-h-11 coarse:text-base ${className}`}
      {...props}
    />
  );
}
