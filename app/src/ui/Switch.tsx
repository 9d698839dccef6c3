/*
 * Puts a checkbox with the switch role inside a label, so the browser itself turns a press on the
 * text into a change of the switch.
 */
import type { ReactNode } from 'react';

type SwitchProps = {
  checked: boolean;
  /**
   * Receives the wanted state, not an event. The switch moves only when the caller passes that
   * state back as `checked`.
   */
  onChange: (checked: boolean) => void;
  disabled?: boolean;
  children: ReactNode;
  hint?: ReactNode;
};

/** A switch with its text. A press anywhere on the row turns it on or off. */
export function Switch({ checked, onChange, disabled, children, hint }: SwitchProps) {
  return (
    <label className="flex min-h-11 cursor-pointer items-center justify-between gap-4 py-1 has-disabled:cursor-not-allowed has-disabled:opacity-50">
      <span className="min-w-0">
        {children}
        {hint && <span className="block text-muted text-note">{hint}</span>}
      </span>
      <input
        type="checkbox"
        role="switch"
        checked={checked}
        aria-checked={checked}
        disabled={disabled}
        onChange={(event) => onChange(event.target.checked)}
        className="switch"
      />
    </label>
  );
}
