/*
 * Builds the description of a day in the cycle: its texts, icon, colours, levels and place on a
 * circle. `getCalendarPhase` first finds the day and its phase, which then selects a fixed set of
 * looks and the keys of the translated texts. PMS and PCOS may replace the advice, and PMS also
 * lowers one level. An unknown phase ends early with a name and a colour.
 */
import type { ParseKeys, TFunction } from 'i18next';
import { CloudIcon, CloudRainIcon, CloudSunIcon, SunIcon } from 'lucide-react';
import type { ReactElement } from 'react';
import { type CalendarPhase, getCalendarPhase } from './cyclePhase';
import { readCycleLengths } from './cycleSettings';

/** The description of a day's phase. An unknown phase has only a name. */
export type CyclePhaseInfo = {
  /**
   * Counts from 1. Null for a day before the start of an irregular cycle, where it can't be worked
   * out.
   */
  currentDay: number | null;
  phaseKey: CalendarPhase;
  phase: string;
  color: string;
} & Partial<{
  season: string;
  advice: string;
  exercise: string;
  nutrition: string;
  weatherText: string;
  weatherIcon: ReactElement;
  bgGradient: string;
  /** Whether oestrogen, progesterone and testosterone are rising or falling. */
  hormones: string;
  /** The day's place in the cycle as an angle in degrees. */
  rotation: number;
  /** These three levels go from 0 to 100. */
  energyLevel: number;
  /**
   * The only level that depends on the settings: PMS lowers it in the luteal phases.
   */
  dopaLevel: number;
  execLevel: number;
  /** The days of the cycle on which the seasons change. */
  boundaries: { summerStart: number; summerEnd: number; autumnStart: number };
}>;

/** Null if no cycle is known. */
export function getCyclePhaseInfo(
  date: Date,
  startDate: string | null | undefined,
  cycleLength = 28,
  periodLength = 5,
  hasPMS = false,
  hasPCOS = false,
  t?: TFunction,
  irregular = false,
): CyclePhaseInfo | null {
  const lengths = { cycleLength, periodLength, irregular };
  const found = getCalendarPhase(date, { ...lengths, startDate });
  // Without a translation function there is no text to show, so the result is null as well.
  if (!found || !t) return null;
  const { currentDay, phaseKey } = found;
  // `LOOKS` has no entry for an unknown phase, so this must return before the lookup below.
  if (phaseKey === 'unknown') {
    const phase = t('cycleTracker.radar.phases.unknown');
    return { currentDay, phaseKey, phase, color: 'text-slate-500' };
  }

  // The icon, its colour and the level are taken out because they are changed before use. The rest
  // is copied into the result as it is.
  const { Icon, iconColor, dopaLevel, ...look } = LOOKS[phaseKey];
  const isHard = hasPMS && phaseKey.startsWith('luteal');
  // PMS goes first, but the two can't compete: PCOS has advice only for phases before the luteal
  // ones. Without special advice the value is false or undefined, and the phase's own advice is
  // used.
  const special = isHard ? 'cycleTracker.pmsOverride' : hasPCOS && PCOS_ADVICE[phaseKey];
  // `getCalendarPhase` replaces an invalid length in the same way, so the angle and the boundaries
  // fit the phase it found.
  const length = readCycleLengths(lengths).cycleLength;
  // With 28 days this is day 14, and summer lasts from day 13 to day 16, exactly the calendar's
  // ovulatory days. A change to the limits there needs the same change in `boundaries`. Day 1 has
  // an angle of 0, and day 15 one of 14 / 28 * 360 = 180. With PMS, a level of 60 becomes 50 and
  // one of 20 becomes 10, the lowest allowed.
  const ovulation = length - 14;
  return {
    currentDay,
    phaseKey,
    ...look,
    phase: t(`cycleTracker.phases.${phaseKey}.name`),
    season: t(`cycleTracker.phases.${phaseKey}.season`),
    advice: t(special || `cycleTracker.phases.${phaseKey}.advice`),
    exercise: t(`cycleTracker.phases.${phaseKey}.exercise`),
    nutrition: t(`cycleTracker.phases.${phaseKey}.nutrition`),
    weatherText: t(`cycleTracker.phases.${phaseKey}.weather`),
    weatherIcon: <Icon aria-hidden className={`w-7 h-7 ${iconColor}`} />,
    rotation: ((Number(currentDay) - 1) / length) * 360,
    dopaLevel: isHard ? Math.max(10, dopaLevel - 10) : dopaLevel,
    boundaries: {
      summerStart: ovulation - 1,
      summerEnd: ovulation + 2,
      autumnStart: ovulation + 3,
    },
  };
}

/**
 * Phases without an entry keep their usual advice.
 */
const PCOS_ADVICE: Partial<Record<CalendarPhase, ParseKeys>> = {
  follicular: 'cycleTracker.pcosFollicular',
  menstrual: 'cycleTracker.pcosMenstrual',
};

/**
 * Needs an entry for each calendar phase except the unknown one. Apart from the icon and its
 * colour, the names must match those of `CyclePhaseInfo`, as they are spread into it.
 */
const LOOKS = {
  menstrual: {
    color: 'text-rose-500',
    bgGradient: 'from-rose-50 to-pink-50 dark:from-rose-900/20 dark:to-pink-900/10',
    hormones: 'E⬇️ P⬇️',
    energyLevel: 20,
    dopaLevel: 30,
    execLevel: 20,
    Icon: CloudRainIcon,
    iconColor: 'text-slate-400',
  },
  follicular: {
    color: 'text-emerald-500',
    bgGradient: 'from-emerald-50 to-teal-50 dark:from-emerald-900/20 dark:to-teal-900/10',
    hormones: 'E↗️',
    energyLevel: 70,
    dopaLevel: 75,
    execLevel: 80,
    Icon: CloudSunIcon,
    iconColor: 'text-sky-400',
  },
  ovulatory: {
    color: 'text-amber-500',
    bgGradient: 'from-amber-50 to-orange-50 dark:from-amber-900/20 dark:to-orange-900/10',
    hormones: 'E🔝 T↑',
    energyLevel: 100,
    dopaLevel: 100,
    execLevel: 95,
    Icon: SunIcon,
    iconColor: 'text-amber-500',
  },
  luteal_stable: {
    color: 'text-indigo-500',
    bgGradient: 'from-indigo-50 to-blue-50 dark:from-indigo-900/20 dark:to-blue-900/10',
    hormones: 'P↗️ E↔️',
    energyLevel: 65,
    dopaLevel: 60,
    execLevel: 75,
    Icon: CloudIcon,
    iconColor: 'text-indigo-400',
  },
  luteal_pms: {
    color: 'text-purple-500',
    bgGradient: 'from-violet-50 to-purple-50 dark:from-violet-900/20 dark:to-purple-900/10',
    hormones: 'E↘️ P↘️',
    energyLevel: 35,
    dopaLevel: 20,
    execLevel: 30,
    Icon: CloudIcon,
    iconColor: 'text-indigo-400',
  },
};
