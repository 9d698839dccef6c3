/*
 * Offers a choice in a row of buttons that folds down to the chosen one. `isExpanded` decides what
 * a press means: it unfolds the row, or chooses and folds it again. The parent owns the value.
 */
import { type ReactNode, useState } from 'react';

type ChooserProps<Value extends string> = {
  label: string;
  value: Value;
  onChange: (value: Value) => void;
  /**
   * The hint serves as tooltip and as accessible name, which an option with a mere icon as its
   * label needs.
   */
  options: readonly { value: Value; label: ReactNode; hint?: string }[];
};

/** Shows only the current choice. A press shows the others, and the next press chooses. */
export function Chooser<Value extends string>({
  label,
  value,
  onChange,
  options,
}: ChooserProps<Value>) {
  const [isExpanded, setExpanded] = useState(false);
  return (
    <fieldset
      aria-label={label}
      className="inline-flex rounded-full border border-line bg-sunken p-0.5"
    >
      {options.map((option) => {
        // `value` must be among the options. If none matched, the folded row would hide every
        // button and could not be opened.
        const isCurrent = option.value === value;
        return (
          <button
            key={option.value}
            type="button"
            title={option.hint}
            aria-label={option.hint}
            aria-pressed={isExpanded ? isCurrent : undefined}
            aria-expanded={isExpanded ? undefined : false}
            hidden={!isExpanded && !isCurrent}
            onClick={() => {
              // The pressed button stays on the page and keeps the focus.
              setExpanded(!isExpanded);
              // `isExpanded` still has the value from before the press, so the press that unfolds
              // the row chooses nothing. Pressing the current choice reports it again.
              if (isExpanded) onChange(option.value);
            }}
            className="press inline-flex h-7 min-w-8 items-center justify-center rounded-full px-2.5 font-medium text-muted text-note transition-discrete hover:text-ink aria-pressed:bg-raised aria-pressed:text-ink aria-pressed:shadow-card coarse:h-11 coarse:min-w-11 [&[hidden]]:hidden [&_svg]:size-4"
          >
            {option.label}
          </button>
        );
      })}
    </fieldset>
  );
}
