/*
 * Renders a native button that shares one set of layout classes and takes its colours from a
 * table, picked by `look`. `className` is taken out of the props, so a caller's classes are added
 * to the built-in ones and don't replace them.
 */
import type { ComponentProps } from 'react';

type ButtonProps = ComponentProps<'button'> & { look?: keyof typeof LOOKS };

/** The gap between icon and text and the size of the icon are set here. */
export function Button({ look = 'solid', className = '', ...props }: ButtonProps) {
  // `type` stands before the spread, so a caller can pass `submit`. Otherwise, a press inside a
  // form submits nothing.
  return (
    <button
      type="button"
      className={`press inline-flex min-h-11 shrink-0 items-center justify-center gap-2 rounded-full px-5 py-2 font-semibold text-body disabled:cursor-not-allowed disabled:opacity-40 [&_svg]:size-4 [&_svg]:shrink-0 ${LOOKS[look]} ${className}`}
      {...props}
    />
  );
}

/**
 * Each look has a border, even if transparent, so that changing the look doesn't change the size.
 */
const LOOKS = {
  solid: 'border border-transparent bg-solid text-on-solid enabled:hover:bg-solid/90',
  plain:
    'border border-line bg-raised text-ink shadow-card enabled:hover:border-line-strong enabled:hover:bg-sunken',
  focus: 'border border-transparent bg-indigo-600 text-white enabled:hover:bg-indigo-700',
  break: 'border border-transparent bg-emerald-700 text-white enabled:hover:bg-emerald-800',
  danger: 'border border-transparent bg-danger-solid text-white enabled:hover:bg-danger-solid/90',
};
