/*
 * Shows the elapsed time as a button whose clicks go round the units that suit its length. The
 * label is worked out twice: in automatic mode to choose the units, then in the chosen mode for
 * display.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type ElapsedMode, getElapsedLabel } from './getElapsedLabel';
import type { TimelineEntry } from './getTimelineEntries';

type ElapsedButtonProps = { entries: readonly TimelineEntry[]; days: number };

/** How long the task took. For a long time, each click changes the unit to months or days. */
export function ElapsedButton({ entries, days }: ElapsedButtonProps) {
  const { t } = useTranslation();
  const [mode, setMode] = useState<ElapsedMode>('auto');
  // Labels not listed in `MODES` have only "auto", so a click changes nothing.
  const modes = MODES[getElapsedLabel(entries, days).key] ?? ['auto'];
  const { key, ...count } = getElapsedLabel(entries, days, mode);
  return (
    <button
      type="button"
      aria-pressed={mode !== 'auto'}
      onClick={(event) => {
        event.stopPropagation();
        // With three modes, "days" at index 2 leads to (2 + 1) % 3 = 0, back to "auto".
        setMode(modes[(modes.indexOf(mode) + 1) % modes.length] ?? 'auto');
      }}
      className="press mb-2 rounded-control px-3 text-muted hover:text-ink"
    >
      {t('pasteBoard.links.referenceElapsed')} {t(`pasteBoard.links.${key}`, count)}
    </button>
  );
}

const MODES: { [key: string]: ElapsedMode[] | undefined } = {
  referenceApproxYears: ['auto', 'months', 'days'],
  referenceApproxMonths: ['auto', 'days'],
};
