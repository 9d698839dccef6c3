/*
 * Renders the options as a row of chips that scrolls sideways, and reports the id of a pressed
 * one. The parent holds the choice.
 */
import { Chip } from '../../../ui/Chip';

/**
 * `Id` may be null, so that an option such as "all" can be a real choice. The ids must be unique,
 * as they serve as React keys and are compared with `===`.
 */
type SourceRowProps<Id> = {
  label: string;
  options: readonly { id: Id; title: string }[];
  chosen: Id;
  onChoose: (id: Id) => void;
};

/** A row of buttons that choose the menu or block from which the card takes its actions. */
export function SourceRow<Id extends string | number | null>({
  label,
  options,
  chosen,
  onChoose,
}: SourceRowProps<Id>) {
  return (
    <fieldset
      aria-label={label}
      className="-mx-1 flex min-w-0 shrink-0 items-center gap-1 overflow-x-auto px-1 pb-2 [scrollbar-width:none]"
    >
      <span aria-hidden className="me-1 shrink-0 text-hint text-muted">
        {label}
      </span>
      {options.map(({ id, title }) => (
        <Chip
          key={id}
          aria-pressed={id === chosen}
          onClick={() => onChoose(id)}
          className="min-h-7 max-w-48 bg-transparent px-3 py-1 text-muted hover:text-ink aria-pressed:bg-solid aria-pressed:text-on-solid coarse:min-h-11"
        >
          <span className="truncate">{title}</span>
        </Chip>
      ))}
    </fieldset>
  );
}
