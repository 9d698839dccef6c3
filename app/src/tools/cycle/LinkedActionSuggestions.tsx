/*
 * Lists the actions of the linked sections as toggle buttons and tells screen readers about each
 * press. The ticked set belongs to the parent: a press calls `onToggle`, and the new look comes
 * back through `chosen`. The one state held here is the last message, shown in a hidden status
 * line.
 */
import { type Ref, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { EnergyCategoryEntry } from '../../records/energy/energyCategories';
import {
  EnergyActionLabel,
  EnergyActionOutline,
  energyActionChipClass,
  energyActionGroupClass,
} from '../EnergyActionChip';

type LinkedActionSuggestionsProps = {
  /**
   * Has to point at the element around the buttons, since `CycleTracker` scrolls to it and focuses
   * the first button inside.
   */
  ref: Ref<HTMLDivElement>;
  sections: readonly EnergyCategoryEntry[];
  /** The ids of the sections that the settings link to the current phase. */
  linked: readonly string[];
  chosen: ReadonlySet<string>;
  onToggle: (id: string) => void;
};

/** Small actions that suit the current phase. The user ticks those that are done. */
export function LinkedActionSuggestions({
  ref,
  sections,
  linked,
  chosen,
  onToggle,
}: LinkedActionSuggestionsProps) {
  const { t } = useTranslation();
  // Empty until the first press. Its paragraph is rendered from the start, because screen readers
  // announce changes in a status region that is already there.
  const [news, tell] = useState('');

  return (
    <>
      <div ref={ref} className="mt-4 flex flex-none flex-col gap-3 @lg:w-100 @lg:self-center">
        {sections.map(({ id, title, items, itemColor }) => {
          // A section that is not linked still shows its ticked actions, so they can be unticked
          // after the stage or the links have changed. Of five actions with one ticked, that one
          // remains.
          const shown = linked.includes(id) ? items : items.filter((item) => chosen.has(item.id));
          // Leaves out the heading as well when there is nothing below it.
          if (!shown.length) return null;
          return (
            <section key={id}>
              <h3 className="mb-1.5 font-medium text-hint text-muted">{title}</h3>
              <div className="-mx-3 flex flex-wrap gap-1">
                {shown.map((item) => {
                  const isChosen = chosen.has(item.id);
                  return (
                    <button
                      key={item.id}
                      type="button"
                      aria-pressed={isChosen}
                      onClick={() => {
                        onToggle(item.id);
                        // `isChosen` is still the value from before the press, so true means that
                        // the action has just been undone.
                        const key = isChosen
                          ? 'cycleTracker.radar.undone'
                          : 'cycleTracker.radar.done';
                        tell(t(key, { action: item.title }));
                      }}
                      className={`press coarse:min-h-11 ${energyActionChipClass} ${energyActionGroupClass} ${
                        isChosen ? itemColor || CHOSEN : 'text-slate-600 dark:text-slate-300'
                      }`}
                    >
                      <EnergyActionOutline color={itemColor} />
                      <EnergyActionLabel icon={item.icon} title={item.title} />
                    </button>
                  );
                })}
              </div>
            </section>
          );
        })}
      </div>
      <p role="status" className="sr-only">
        {news}
      </p>
    </>
  );
}

/**
 * The look of a ticked action whose section has no colour of its own.
 */
const CHOSEN = 'bg-slate-100 text-slate-700 dark:bg-slate-700 dark:text-slate-200';
