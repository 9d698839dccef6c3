import { dateOnlyFromDate } from '../../utils/dateUtils';
import { type CycleSettings, readCycleLengths } from './cycleSettings';

export type DetailedCyclePhase =
  'menstrual' | 'follicular' | 'ovulatory' | 'lutealEarly' | 'lutealLate' | 'unknown';

/** The calendar draws the lines between the phases in its own way. */
type CalendarPhase =
  'menstrual' | 'follicular' | 'ovulatory' | 'luteal_stable' | 'luteal_pms' | 'unknown';

type CycleLengths = Partial<Pick<CycleSettings, 'cycleLength' | 'periodLength' | 'irregular'>>;

const DAY_MS = 86_400_000;

/** The phase in which the calendar shows a day; null where no cycle is known. */
export function getCyclePhaseInfo(
  date: Date,
  { startDate, ...lengths }: CycleLengths & Pick<CycleSettings, 'startDate'>,
): { currentDay: number | null; phaseKey: CalendarPhase } | null {
  const sinceStart = countDays(startDate, dateOnlyFromDate(date));
  if (sinceStart === null) return null;
  const isBefore = sinceStart < 0;
  const isUnknown = isBefore
    ? lengths.irregular
    : getDetailedCyclePhase(sinceStart + 1, lengths) === 'unknown';
  if (isUnknown) return { currentDay: isBefore ? null : sinceStart + 1, phaseKey: 'unknown' };

  const { cycleLength, periodLength } = readCycleLengths(lengths);
  // Days before the known start repeat the cycle backwards.
  const passed = isBefore ? ((sinceStart % cycleLength) + cycleLength) % cycleLength : sinceStart;
  return { currentDay: passed + 1, phaseKey: phaseOf(passed + 1) };

  function phaseOf(day: number): CalendarPhase {
    if (day <= periodLength) return 'menstrual';
    if (day < cycleLength - 15) return 'follicular';
    if (day <= cycleLength - 12) return 'ovulatory';
    return day < cycleLength - 7 ? 'luteal_stable' : 'luteal_pms';
  }
}

/** Counts from 1 on the start date; null before it. */
export function getCycleDay(
  startDate: unknown,
  today = dateOnlyFromDate(new Date()),
): number | null {
  const days = countDays(startDate, today);
  return days !== null && days >= 0 ? days + 1 : null;
}

export function getDetailedCyclePhase(
  day: number | null,
  lengths: CycleLengths,
): DetailedCyclePhase {
  const { cycleLength, periodLength } = readCycleLengths(lengths);
  const fertileStart = cycleLength - 16;
  if (!day) return 'unknown';
  if (day <= periodLength) return 'menstrual';
  if (lengths.irregular || day > cycleLength || fertileStart <= periodLength) return 'unknown';
  if (day < fertileStart) return 'follicular';
  if (day <= fertileStart + 4) return 'ovulatory';
  return day > cycleLength - 7 ? 'lutealLate' : 'lutealEarly';
}

export function getCycleDaysLate(day: number | null, lengths: CycleLengths): number {
  const { cycleLength } = readCycleLengths(lengths);
  const hasLength = !lengths.irregular && Number.isInteger(cycleLength) && cycleLength > 0;
  return day && hasLength ? Math.max(0, day - cycleLength) : 0;
}

/** Noon to noon, so that a changed clock does not move a day. */
function countDays(from: unknown, to: string): number | null {
  if (typeof from !== 'string' || !/^\d{4}-\d\d-\d\d$/.test(from)) return null;
  const days = Math.round((Date.parse(`${to}T12:00Z`) - Date.parse(`${from}T12:00Z`)) / DAY_MS);
  return Number.isFinite(days) ? days : null;
}
