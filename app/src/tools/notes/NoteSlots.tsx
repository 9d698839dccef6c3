/*
 * Draws one button per entry of `NOTE_COLORS` and reports the pressed one through `onChoose`. The
 * position in that array ties everything together: it is the slot number and the index into
 * `texts`, so reordering the colours gives existing notes other colours. The component keeps no
 * state of its own.
 */
import type { CSSProperties } from 'react';
import { useTranslation } from 'react-i18next';
import type { NoteSlot } from '../../bridge/desktopNotes';

/** The colour of each of the seven notes. */
export const NOTE_COLORS = [
  { name: 'amber', value: '#fbbf24' },
  { name: 'orange', value: '#fb923c' },
  { name: 'rose', value: '#fb7185' },
  { name: 'violet', value: '#a78bfa' },
  { name: 'blue', value: '#60a5fa' },
  { name: 'cyan', value: '#22d3ee' },
  { name: 'green', value: '#4ade80' },
] as const;

type NoteSlotsProps = {
  /**
   * May be shorter than the row of colours; a missing text counts as empty.
   */
  texts: readonly string[];
  slot: NoteSlot;
  onChoose: (slot: NoteSlot) => void;
};

/** A row of dots, one for each note. */
export function NoteSlots({ texts, slot, onChoose }: NoteSlotsProps) {
  const { t } = useTranslation();
  return (
    <fieldset aria-label={t('desktopNotes.slots')} className="flex items-center">
      {NOTE_COLORS.map(({ name, value }, at) => {
        // Slots count from 0 and labels from 1, so slot 0 is shown as 1.
        const isActive = at === slot;
        // Text of spaces or line breaks alone counts as empty. For the active note `data-state`
        // says 'active' either way, and the description still tells whether it has content.
        const isFilled = Boolean(texts[at]?.trim());
        return (
          <button
            key={name}
            type="button"
            data-color={name}
            data-state={isActive ? 'active' : isFilled ? 'filled' : 'empty'}
            aria-label={t('desktopNotes.slot', { number: at + 1 })}
            aria-description={t(`desktopNotes.${isFilled ? 'hasContent' : 'empty'}`)}
            aria-pressed={isActive}
            onClick={() => onChoose(at as NoteSlot)}
            style={{ '--note': value } as CSSProperties}
            className="group press grid size-7 place-items-center rounded-full coarse:h-11 coarse:w-10"
          >
            <span className="grid size-3 place-items-center rounded-full border-2 border-(--note) font-semibold text-hint text-slate-900 transition-[width,height] group-data-[state=active]:size-5.5 group-not-data-[state=empty]:bg-(--note)">
              {isActive && at + 1}
            </span>
          </button>
        );
      })}
    </fieldset>
  );
}
