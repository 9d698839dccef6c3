import { getCalendarPhase } from '../../../records/cycle/cyclePhase';
import type { CycleSettings } from '../../../records/cycle/cycleSettings';
import type { CalendarDay } from '../monthGrid';

type PhaseHue = 'rose' | 'emerald' | 'amber' | 'indigo';

/** The colour of a day, and whether a band of this colour starts or ends with it. */
export type DayTint = { hue: PhaseHue | null; startsBand: boolean; endsBand: boolean };

type CycleData = Partial<CycleSettings> | null | undefined;

/** The colours of days that stand in rows of so many columns. */
export function getPhaseTints(
  days: readonly CalendarDay[],
  columns: number,
  cycle: CycleData,
): DayTint[] {
  const isShown = isPhaseShown(cycle);
  const hues: (PhaseHue | null)[] = days.map(
    ({ date }) => HUES[(isShown && getCalendarPhase(date, cycle)?.phaseKey) || 'unknown'],
  );
  return hues.map((hue, index) => ({
    hue,
    startsBand: index % columns === 0 || hues[index - 1] !== hue,
    endsBand: index % columns === columns - 1 || hues[index + 1] !== hue,
  }));
}

/** Whether the cycle of the user is known and to be shown in the calendar. */
export const isPhaseShown = (cycle: CycleData): cycle is Partial<CycleSettings> =>
  Boolean(cycle?.startDate) && cycle?.showInCalendar !== false;

const HUES = {
  menstrual: 'rose',
  follicular: 'emerald',
  ovulatory: 'amber',
  luteal_stable: 'indigo',
  luteal_pms: 'indigo',
  unknown: null,
} as const;
