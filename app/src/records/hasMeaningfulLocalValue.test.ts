/*
 * Runs stored keys and values through `hasMeaningfulLocalValue` and checks which of them count as
 * something the user has entered.
 */
import { expect, test } from 'vitest';
import { DEFAULT_CYCLE_SETTINGS } from './cycle/cycleSettings';
import { hasMeaningfulLocalValue } from './hasMeaningfulLocalValue';

/**
 * The defaults with a time of change: the time alone must not make them the user's.
 */
const cycle = { ...DEFAULT_CYCLE_SETTINGS, updatedAt: '2026-09-18T08:24:00.000Z' };

// 0 and false count, since only null, undefined, blank text and empty lists or objects are empty.
// The key alone rules out `nefo-xp`, whatever its value.
test.each<[string, unknown, boolean]>([
  ['nefo-tasks', [], false],
  ['nefo-tasks', [{ id: 1 }], true],
  ['nefo-neuro-menu-v5', {}, false],
  ['nefo-active-scheme-name', ' \n', false],
  ['nefo-active-scheme-name', null, false],
  ['nefo-active-scheme-name', undefined, false],
  ['nefo-xp-multiplier', 0, true],
  ['nefo-show-reframer', false, true],
  ['nefo-xp', 120, false],
  ['nefo-cycle', null, false],
  ['nefo-cycle', 'damaged', false],
  ['nefo-cycle', cycle, false],
  ['nefo-cycle', { cycleLength: '28', irregular: true, actionMenus: [] }, false],
  ['nefo-cycle', { ...cycle, startDate: '2026-09-01' }, true],
  ['nefo-cycle', { ...cycle, showInCalendar: false }, true],
  ['nefo-cycle', { ...cycle, energySections: {} }, false],
  ['nefo-cycle', { ...cycle, energySections: { menstrual: [] } }, true],
])('%s with %j counts as the user’s: %s', (key, value, isMeaningful) => {
  expect(hasMeaningfulLocalValue(key, value)).toBe(isMeaningful);
});
