/*
 * Wraps a native select in its label, which names it without an id, and draws an arrow in place of
 * the native one.
 */
import { ChevronDownIcon } from 'lucide-react';
import type { ComponentProps, ReactNode } from 'react';
import { INPUT_CLASS } from './inputClasses';

/**
 * `className` styles the outer label, while the other props, including the options as children,
 * reach the select itself.
 */
type SelectFieldProps = ComponentProps<'select'> & { label: ReactNode };

/** A drop-down list for many choices. For a few, use `SegmentedControl`. */
export function SelectField({ label, className = '', ...props }: SelectFieldProps) {
  return (
    <label className={`block ${className}`}>
      <span className="mb-1.5 block font-medium text-note">{label}</span>
      <span className="relative block">
        <select className={`${INPUT_CLASS} appearance-none truncate pe-10`} {...props} />
        <ChevronDownIcon className="pointer-events-none absolute inset-y-0 end-4 my-auto size-4 text-muted" />
      </span>
    </label>
  );
}
