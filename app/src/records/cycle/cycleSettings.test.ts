/*
 * Checks that damaged or partial stored values become complete cycle settings.
 */
import { expect, test } from 'vitest';
import { DEFAULT_CYCLE_SETTINGS, normalizeCycleSettings } from './cycleSettings';

const defaults = { ...DEFAULT_CYCLE_SETTINGS, updatedAt: null };

// A period length of 0 counts as missing, and `irregular` isn't part of the result. Only a real
// `true` sets a condition, and only `false` hides the calendar.
test.each<[unknown, object]>([
  [null, defaults],
  ['damaged', defaults],
  [{ cycleLength: { toString: 1 } }, defaults],
  [
    { cycleLength: '30', periodLength: 0, irregular: true },
    { ...defaults, cycleLength: 30 },
  ],
  [{ startDate: '', hasPMS: 'yes', showInCalendar: null }, defaults],
  [
    { hasPCOS: true, showInCalendar: false },
    { ...defaults, hasPCOS: true, showInCalendar: false },
  ],
])('%j is read as cycle settings', (stored, settings) => {
  expect(normalizeCycleSettings(stored)).toEqual(settings);
});
