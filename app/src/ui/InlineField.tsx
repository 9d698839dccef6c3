import type { ComponentProps } from 'react';
import { UNDERLINE_INPUT_CLASS } from './inputClasses';

type InlineFieldProps = ComponentProps<'input'> & { 'aria-label': string };

/** Takes the place of a title while it is edited: the same letters on a line. */
export function InlineField({ className = '', ...props }: InlineFieldProps) {
  return <input className={`${UNDERLINE_INPUT_CLASS} ${className}`} {...props} />;
}
