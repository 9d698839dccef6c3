/*
 * Draws one label with a hidden radio button for each option and marks the one whose value equals
 * `value`. It keeps no choice of its own: a press or an arrow key calls `onChange`, and the mark
 * moves when the caller passes the new value back.
 */
import { type ReactNode, useId } from 'react';

type SegmentedControlProps<Value extends string> = {
  label: string;
  value: Value;
  onChange: (value: Value) => void;
  /**
   * Values must differ, since they serve as React keys and decide which option is checked. If none
   * equals `value`, nothing is checked.
   */
  options: readonly { value: Value; label: ReactNode }[];
  className?: string;
};

/** A row of choices, of which one is selected. As radio buttons they can be chosen by arrow keys. */
export function SegmentedControl<Value extends string>({
  label,
  value,
  onChange,
  options,
  className = '',
}: SegmentedControlProps<Value>) {
  // The shared name joins the radio buttons into one group, which gives them a single tab stop and
  // the arrow keys. A generated name keeps two controls on a page from taking each other's choice.
  const name = useId();
  return (
    <fieldset
      aria-label={label}
      className={`inline-flex min-w-0 max-w-full rounded-full bg-sunken p-0.5 ${className}`}
    >
      {options.map((option) => (
        <label
          key={option.value}
          className="press relative flex min-h-7 min-w-0 cursor-pointer items-center rounded-full border border-transparent px-3 font-medium text-muted text-note outline-accent outline-offset-2 hover:text-ink has-checked:border-line has-checked:bg-raised has-checked:text-ink has-focus-visible:outline-2 coarse:min-h-11 coarse:px-4 forced-colors:has-checked:forced-color-adjust-none forced-colors:has-checked:bg-[SelectedItem] forced-colors:has-checked:text-[SelectedItemText]"
        >
          <input
            type="radio"
            name={name}
            value={option.value}
            checked={option.value === value}
            onChange={() => onChange(option.value)}
            className="absolute inset-0 cursor-pointer opacity-0"
          />
          <span className="truncate">{option.label}</span>
        </label>
      ))}
    </fieldset>
  );
}
