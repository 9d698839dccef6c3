import { getCyclePhaseInfo } from '../../../records/cycle/cyclePhase';
import type { CycleSettings } from '../../../records/cycle/cycleSettings';
import type { CalendarDay } from '../monthGrid';

type PhaseHue = 'rose' | 'emerald' | 'amber' | 'indigo';

/** A day's colour, and whether its neighbours in the same week carry it on. */
export type DayTint = { hue: PhaseHue | null; startsBand: boolean; endsBand: boolean };

type CycleData = Partial<CycleSettings> | null | undefined;

/** For days that stand in rows of so many. */
export function getPhaseTints(
  days: readonly CalendarDay[],
  columns: number,
  cycle: CycleData,
): DayTint[] {
  const hues: (PhaseHue | null)[] = days.map(
    ({ date }) => HUES[getPhase(date, cycle) ?? 'unknown'],
  );
  return hues.map((hue, index) => ({
    hue,
    startsBand: index % columns === 0 || hues[index - 1] !== hue,
    endsBand: index % columns === columns - 1 || hues[index + 1] !== hue,
  }));
}

/** Null where the user's cycle is not known or not to be shown. */
export function getPhase(date: Date, cycle: CycleData) {
  if (!cycle?.startDate || cycle.showInCalendar === false) return null;
  return getCyclePhaseInfo(date, { ...cycle, startDate: cycle.startDate })?.phaseKey ?? null;
}

const HUES = {
  menstrual: 'rose',
  follicular: 'emerald',
  ovulatory: 'amber',
  luteal_stable: 'indigo',
  luteal_pms: 'indigo',
  unknown: null,
} as const;
