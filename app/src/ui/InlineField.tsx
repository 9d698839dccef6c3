import type { ComponentProps } from 'react';
import { UNDERLINE_INPUT_CLASS } from './inputClasses';

type InlineFieldProps = ComponentProps<'input'> & { 'aria-label': string };

/** An underlined field that takes the place of a title while it is edited. */
export const InlineField = (props: InlineFieldProps) => (
  <input className={UNDERLINE_INPUT_CLASS} {...props} />
);
