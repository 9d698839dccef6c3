/*
 * Shows the chosen tags on a button and lists all tags below it for switching them on and off.
 * Hovering opens the list through styles alone, while a press pins it through `isPinned`. The
 * choice itself belongs to the parent: a press on a tag passes the new filter to `setFilter`, and
 * the marks follow from `chosen` at the next render.
 */
import { CheckIcon } from 'lucide-react';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ModuleHeaderButton } from '../../ui/ModuleHeaderButton';
import { ALL_TAGS_FILTER, chooseTag } from './thoughtTags';

/**
 * `chosen` decides what is marked and named, while `filter` is the value from which `chooseTag`
 * makes the next one.
 */
type TagMenuProps = {
  tags: readonly string[];
  chosen: readonly string[];
  filter: readonly string[];
  setFilter: (filter: readonly string[]) => void;
};

/** A menu that opens while the pointer is over it. A press keeps it open. */
export function TagMenu({ tags, chosen, filter, setFilter }: TagMenuProps) {
  const { t } = useTranslation();
  const [isPinned, setPinned] = useState(false);
  // Two chosen tags give a count, one gives its own name, and none gives the text for all tags.
  const label =
    chosen.length > 1
      ? t('reframer.selectedCount', { count: chosen.length })
      : (chosen[0] ?? t('reframer.allTags'));

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: these events come from the buttons inside.
    <div
      className="group relative"
      onBlur={({ currentTarget, relatedTarget }) => {
        // Focus that moves between the buttons inside keeps the menu open. When it leaves the
        // page, `relatedTarget` is null, which counts as outside.
        if (!currentTarget.contains(relatedTarget)) setPinned(false);
      }}
      onKeyDown={(event) => {
        // Escape is used up only while the menu is pinned. Focus goes back to the first button,
        // because the list with the focused tag is about to be hidden.
        if (event.key !== 'Escape' || !isPinned) return;
        event.preventDefault();
        event.currentTarget.querySelector('button')?.focus();
        setPinned(false);
      }}
    >
      <ModuleHeaderButton
        title={t('reframer.switchMode')}
        aria-label={`${t('reframer.switchMode')}: ${label}`}
        aria-haspopup="menu"
        aria-expanded={isPinned}
        onClick={(event) => {
          // Safari does not focus a button that is clicked, so `onBlur` would never close the menu.
          event.currentTarget.focus();
          setPinned(!isPinned);
        }}
      >
        <span className="size-1.5 rounded-full bg-clay" />
        {label}
      </ModuleHeaderButton>
      <fieldset
        aria-label={t('reframer.switchMode')}
        className={`custom-scrollbar absolute top-full z-(--layer-menu) max-h-72 w-48 overflow-y-auto rounded-note border border-line bg-raised p-1.5 text-note shadow-popover transition-[opacity,visibility] ${
          isPinned ? '' : 'invisible opacity-0 group-hover:visible group-hover:opacity-100'
        }`}
      >
        {[ALL_TAGS_FILTER, ...tags].map((tag) => {
          const isAll = tag === ALL_TAGS_FILTER;
          // The entry for all tags has no place in `chosen`; it is on when that list is empty.
          const isOn = isAll ? !chosen.length : chosen.includes(tag);
          return (
            <button
              key={tag}
              type="button"
              aria-pressed={isOn}
              onClick={() => setFilter(chooseTag(filter, tag))}
              className="flex min-h-9 w-full items-center justify-between gap-2 rounded-[10px] px-2.5 text-start font-medium hover:bg-sunken coarse:min-h-11"
            >
              <span className="min-w-0 wrap-anywhere">{isAll ? t('reframer.allTags') : tag}</span>
              {isOn && <CheckIcon className="size-4 shrink-0 text-accent-ink" />}
            </button>
          );
        })}
      </fieldset>
    </div>
  );
}
