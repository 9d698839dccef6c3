/*
 * Ties a label, an input and an optional note together by generated ids, so a screen reader reads
 * the note with the field. An error also marks the input as invalid and gives the note the alert
 * role.
 */
import { type ComponentProps, type ReactNode, useId } from 'react';
import { INPUT_CLASS } from './inputClasses';

/**
 * `id` is left out because the label depends on the generated one, and a caller's id in the spread
 * props would replace it.
 */
type TextFieldProps = Omit<ComponentProps<'input'>, 'id'> & {
  label: ReactNode;
  hint?: ReactNode;
  /** Says what to do next. Replaces the hint. */
  error?: ReactNode;
  /** A button inside the field, at its end. */
  button?: ReactNode;
};

export function TextField({
  label,
  hint,
  error,
  button,
  className = '',
  ...props
}: TextFieldProps) {
  const id = useId();
  // An empty error counts as none, so the hint shows again. If both are empty, neither the note
  // nor the reference to it is rendered.
  const note = error || hint;
  return (
    <div className={className}>
      <label htmlFor={id} className="mb-1.5 block font-medium text-note">
        {label}
      </label>
      <div className="relative">
        <input
          id={id}
          aria-invalid={Boolean(error)}
          aria-describedby={note ? `${id}-note` : undefined}
          className={`${INPUT_CLASS} ${button ? 'pe-12' : ''}`}
          {...props}
        />
        {button && <div className="absolute inset-y-0 end-0 grid place-items-center">{button}</div>}
      </div>
      {note && (
        <p
          id={`${id}-note`}
          role={error ? 'alert' : undefined}
          className={`mt-1.5 text-note ${error ? 'text-danger-ink' : 'text-muted'}`}
        >
          {note}
        </p>
      )}
    </div>
  );
}
