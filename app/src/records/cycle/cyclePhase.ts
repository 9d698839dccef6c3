import { dateOnlyFromDate } from '../../utils/dateUtils';
import { type CycleSettings, isDay, readCycleLengths } from './cycleSettings';

export type CyclePhase = 'menstrual' | 'follicular' | 'ovulatory' | 'luteal' | 'unknown';

export type DetailedCyclePhase = Exclude<CyclePhase, 'luteal'> | 'lutealEarly' | 'lutealLate';

/**
 * The phases in the calendar, which begin and end on slightly different days than those in the tracker.
 */
export type CalendarPhase = Exclude<CyclePhase, 'luteal'> | 'luteal_stable' | 'luteal_pms';

type CycleLengths = Partial<Pick<CycleSettings, 'cycleLength' | 'periodLength' | 'irregular'>>;

const DAY_MS = 86_400_000;

/** The phase that the calendar shows for a day. Null if no cycle is known. */
export function getCalendarPhase(
  date: Date,
  { startDate, ...lengths }: CycleLengths & Partial<Pick<CycleSettings, 'startDate'>>,
): { currentDay: number | null; phaseKey: CalendarPhase } | null {
  const sinceStart = countDays(startDate, localDateKey(date));
  if (sinceStart === null) return null;
  const isBefore = sinceStart < 0;
  const isUnknown = isBefore
    ? lengths.irregular
    : getCyclePhase(sinceStart + 1, lengths) === 'unknown';
  if (isUnknown) return { currentDay: isBefore ? null : sinceStart + 1, phaseKey: 'unknown' };

  const { cycleLength, periodLength } = readCycleLengths(lengths);
  // Before the known start, the cycle is repeated backwards.
  const passed = isBefore ? ((sinceStart % cycleLength) + cycleLength) % cycleLength : sinceStart;
  return { currentDay: passed + 1, phaseKey: phaseOf(passed + 1) };

  function phaseOf(day: number): CalendarPhase {
    if (day <= periodLength) return 'menstrual';
    if (day < cycleLength - 15) return 'follicular';
    if (day <= cycleLength - 12) return 'ovulatory';
    return day < cycleLength - 7 ? 'luteal_stable' : 'luteal_pms';
  }
}

/** The date in the user's time zone, as "2026-09-18". */
export const localDateKey = (date = new Date()) => dateOnlyFromDate(date);

/** The day of the cycle. The start date is day 1, and the days before it are null. */
export function getCycleDay(startDate: unknown, today = localDateKey()): number | null {
  const days = countDays(startDate, today);
  return days !== null && days >= 0 ? days + 1 : null;
}

export function getCyclePhase(day: number | null, lengths: CycleLengths): CyclePhase {
  const { cycleLength, periodLength } = readCycleLengths(lengths);
  const fertileStart = cycleLength - 16;
  if (!day) return 'unknown';
  if (day <= periodLength) return 'menstrual';
  if (lengths.irregular || day > cycleLength || fertileStart <= periodLength) return 'unknown';
  if (day < fertileStart) return 'follicular';
  return day <= fertileStart + 4 ? 'ovulatory' : 'luteal';
}

export function getDetailedCyclePhase(
  day: number | null,
  lengths: CycleLengths,
): DetailedCyclePhase {
  const phase = getCyclePhase(day, lengths);
  if (phase !== 'luteal') return phase;
  return Number(day) > Number(lengths.cycleLength) - 7 ? 'lutealLate' : 'lutealEarly';
}

/** How many days a period is late. Zero if the length of the cycle is unknown or irregular. */
export function getCycleDaysLate(day: number | null, lengths: CycleLengths): number {
  const expected = Number(lengths.cycleLength);
  const hasLength = !lengths.irregular && Number.isInteger(expected) && expected > 0;
  return Number.isInteger(day) && hasLength ? Math.max(0, Number(day) - expected) : 0;
}

/** Counts from noon to noon, so that the hour that summer time adds or removes makes no difference. */
function countDays(from: unknown, to: string): number | null {
  if (!isDay(from)) return null;
  const days = Math.round((Date.parse(`${to}T12:00Z`) - Date.parse(`${from}T12:00Z`)) / DAY_MS);
  return Number.isFinite(days) ? days : null;
}
