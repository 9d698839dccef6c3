import { type ComponentProps, type ReactNode, useId } from 'react';

type TextFieldProps = Omit<ComponentProps<'input'>, 'id'> & {
  label: ReactNode;
  hint?: ReactNode;
  /** Says what to do next; it takes the hint's place. */
  error?: ReactNode;
};

export function TextField({ label, hint, error, className = '', ...props }: TextFieldProps) {
  const id = useId();
  const note = error || hint;
  return (
    <div className={className}>
      <label htmlFor={id} className="mb-1.5 block font-medium text-note">
        {label}
      </label>
      <input
        id={id}
        aria-invalid={Boolean(error)}
        aria-describedby={note ? `${id}-note` : undefined}
        className={fieldClass}
        {...props}
      />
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

export const fieldClass =
  'ph-no-capture h-11 w-full rounded-control border border-line bg-sunken px-4 text-body text-ink transition placeholder:text-muted enabled:hover:border-line-strong disabled:cursor-not-allowed disabled:opacity-50 aria-invalid:border-danger coarse:text-base';
