/*
 * Checks how the typed strings of the cycle form turn into settings or into one of the words
 * 'incomplete' and 'invalid'. The rows of the table lay a small change over a form filled from the
 * default settings, so the change alone decides the result. An irregular cycle has a test of its
 * own, as it must lack a property.
 */
import { expect, test } from 'vitest';
import { DEFAULT_CYCLE_SETTINGS } from '../../../records/cycle/cycleSettings';
import { type CycleForm, fillCycleForm, readCycleForm } from './cycleForm';

/**
 * Passed in as an argument, so the limit between today and tomorrow does not move with the clock.
 */
const today = '2026-09-18';
const filled = fillCycleForm({ ...DEFAULT_CYCLE_SETTINGS, startDate: '2026-09-01' });

test.each<[string, Partial<CycleForm>, object | string]>([
  ['a changed length', { cycleLength: '30' }, { cycleLength: 30, periodLength: 5 }],
  [
    'the longest cycle, with today as its start',
    { startDate: today, cycleLength: '120' },
    { startDate: today, cycleLength: 120 },
  ],
  ['an empty date', { startDate: '' }, 'incomplete'],
  ['a year that is still being typed', { startDate: '0202-09-01' }, 'incomplete'],
  ['an empty period', { periodLength: '' }, 'incomplete'],
  ['an empty cycle', { cycleLength: '' }, 'incomplete'],
  ['tomorrow', { startDate: '2026-09-19' }, 'invalid'],
  ['no days', { periodLength: '0' }, 'invalid'],
  ['half a day', { cycleLength: '14.5' }, 'invalid'],
  ['too short a cycle', { cycleLength: '14' }, 'invalid'],
  ['too long a cycle', { cycleLength: '121' }, 'invalid'],
  ['a period longer than its cycle', { cycleLength: '18', periodLength: '20' }, 'invalid'],
])('reads %s', (_case, change, settings) => {
  const result = readCycleForm({ ...filled, ...change }, today);
  // `toMatchObject` ignores further properties, so a row names just the settings it is about.
  if (typeof settings === 'string') expect(result).toBe(settings);
  else expect(result).toMatchObject(settings);
});

test('an irregular cycle has no length, whatever the hidden field says', () => {
  // With a regular cycle, the empty length would make this form 'incomplete'.
  const form = { ...filled, cycleLength: '', periodLength: '20', irregular: true };
  const settings = readCycleForm(form, today);
  expect(settings).toMatchObject({ periodLength: 20, irregular: true });
  expect(settings).not.toHaveProperty('cycleLength');
});
