/*
 * Checks the phases of the tracker and of the calendar against each other, then the counting of
 * days and the texts built from a phase. Most cases share a cycle of 28 days that starts on March
 * 2, so expected days can be worked out from that date. The last tests use the real English
 * messages.
 */
import { createInstance } from 'i18next';
import { expect, it, test } from 'vitest';
import { EN_MESSAGES } from '../../content/en';
import {
  getCalendarPhase,
  getCycleDay,
  getCycleDaysLate,
  getCyclePhase,
  getDetailedCyclePhase,
} from './cyclePhase';
import { getCyclePhaseInfo } from './getCyclePhaseInfo';

const lengths = { cycleLength: 28, periodLength: 5 };
const startDate = '2026-03-02';

// With 28 days, the radar's ovulatory phase begins on day 28 - 16 = 12 and the calendar's on day
// 28 - 15 = 13. The end of the luteal phase begins on day 22 in the radar, but on day 21 in the
// calendar. Day 29 is past the cycle, so both give up.
it.each([
  [1, 'menstrual', 'menstrual'],
  [5, 'menstrual', 'menstrual'],
  [11, 'follicular', 'follicular'],
  [12, 'ovulatory', 'follicular'],
  [13, 'ovulatory', 'ovulatory'],
  [16, 'ovulatory', 'ovulatory'],
  [17, 'lutealEarly', 'luteal_stable'],
  [21, 'lutealEarly', 'luteal_pms'],
  [22, 'lutealLate', 'luteal_pms'],
  [28, 'lutealLate', 'luteal_pms'],
  [29, 'unknown', 'unknown'],
])('names the phase of day %i for the radar and for the calendar', (day, radar, calendar) => {
  // Months count from 0, so 2 is March, and day 1 falls on March 2. Day 29 becomes March 30.
  const date = new Date(2026, 2, 1 + day);
  expect(getDetailedCyclePhase(day, lengths)).toBe(radar);
  expect(getCalendarPhase(date, { ...lengths, startDate })).toEqual({
    currentDay: day,
    phaseKey: calendar,
  });
});

it('repeats a regular cycle backwards before its start, but not an irregular one', () => {
  const dayBefore = new Date(2026, 2, 1);
  const cycle = { ...lengths, startDate };
  // March 1 is -1 days from the start: (-1 % 28 + 28) % 28 = 27 days have passed, which makes it
  // day 28. February 2 is a whole cycle earlier and so is day 1 again.
  expect(getCalendarPhase(dayBefore, cycle)).toEqual({ currentDay: 28, phaseKey: 'luteal_pms' });
  expect(getCalendarPhase(new Date(2026, 1, 2), cycle)?.currentDay).toBe(1);
  expect(getCalendarPhase(dayBefore, { ...cycle, irregular: true })?.phaseKey).toBe('unknown');
  const firstDay = new Date(2026, 2, 2);
  // The days of the period itself are known even in an irregular cycle, because the period is
  // tested first.
  expect(getCalendarPhase(firstDay, { ...cycle, irregular: true })?.phaseKey).toBe('menstrual');
  expect(getDetailedCyclePhase(9, { ...lengths, irregular: true })).toBe('unknown');
  // In a cycle of 20 days the fertile days would begin on day 4, within the period of 5 days, so
  // no phase is named after the period.
  expect(getDetailedCyclePhase(9, { cycleLength: 20, periodLength: 5 })).toBe('unknown');
});

it('counts days across a change to summer time, and only from a valid date', () => {
  expect(getCycleDay(startDate, startDate)).toBe(1);
  expect(getCycleDay(startDate, '2026-03-30')).toBe(29);
  expect(getCycleDay(startDate, '2026-03-01')).toBeNull();
  expect(getCycleDay('2026-3-2', '2026-03-30')).toBeNull();
  expect(getCalendarPhase(new Date(), { ...lengths, startDate: null })).toBeNull();
  // October 24 is 17 days before the start, and -17 + 28 = 11 days passed give day 12. In many
  // time zones the clocks change in between.
  const beforeAutumn = new Date(2026, 9, 24);
  const cycle = { ...lengths, startDate: '2026-11-10' };
  expect(getCalendarPhase(beforeAutumn, cycle)?.currentDay).toBe(12);
});

it('counts the days that a period is late, if its day is known', () => {
  expect(getCycleDaysLate(31, lengths)).toBe(3);
  expect(getCycleDaysLate(28, lengths)).toBe(0);
  expect(getCycleDaysLate(null, lengths)).toBe(0);
  expect(getCycleDaysLate(31, { ...lengths, irregular: true })).toBe(0);
  // A length that isn't a whole number counts as unknown.
  expect(getCycleDaysLate(31, { ...lengths, cycleLength: 28.5 })).toBe(0);
});

const resources = { en: { translation: EN_MESSAGES } };
const t = await createInstance().init({ lng: 'en', resources });

// On day 18 the level of 60 drops by 10 for PMS. On day 3 PMS is set too, but it changes nothing
// outside the luteal phase, so the PCOS advice is used and the level stays at 30.
test.each([
  ['PMS', 18, [true, true], { advice: t('cycleTracker.pmsOverride'), dopaLevel: 50 }],
  ['PCOS', 3, [true, true], { advice: t('cycleTracker.pcosMenstrual'), dopaLevel: 30 }],
  ['neither', 18, [false, false], { advice: t('cycleTracker.phases.luteal_stable.advice') }],
  ['a phase to come', 29, [true, true], { phase: 'Waiting phase', color: 'text-slate-500' }],
] as const)('the advice for a day takes account of %s', (_case, day, [pms, pcos], expected) => {
  const date = new Date(2026, 2, 1 + day);
  // The two undefined lengths take the defaults of 28 and 5 days.
  const info = getCyclePhaseInfo(date, startDate, undefined, undefined, pms, pcos, t);
  expect(info).toMatchObject({ currentDay: day, ...expected });
});

it('describes a phase', () => {
  // March 15 is day 14, so 13 of 28 days have passed. The boundaries follow from ovulation on day
  // 28 - 14 = 14.
  expect(getCyclePhaseInfo(new Date(2026, 2, 15), startDate, 28, 5, false, false, t)).toMatchObject(
    {
      phase: 'Ovulatory',
      season: 'Summer',
      weatherText: 'Sunny',
      hormones: 'E🔝 T↑',
      rotation: (13 / 28) * 360,
      boundaries: { summerStart: 13, summerEnd: 16, autumnStart: 17 },
    },
  );
  expect(getCyclePhase(20, lengths)).toBe('luteal');
});
