/*
 * Checks how five stored values, in the order of `TIMER_STATE_KEYS`, become the state and the text
 * of the timer, damaged values included.
 */
import { expect, test } from 'vitest';
import { computeTimerStatus, TIMER_STATE_DEFAULTS } from './timerStatus';

/**
 * Passed in as the present time, so that no result depends on the clock.
 */
const NOW = 1_000_000;
const [, , , , none] = TIMER_STATE_DEFAULTS;

// Seconds are rounded up: 90,200 ms are 90.2 s, shown as 91 s or 01:31. The end 'soon' is no
// number, so the rest of 61 s counts instead.
test.each<[string, readonly unknown[], string, string]>([
  ['nothing is stored', TIMER_STATE_DEFAULTS, 'idle', '25:00'],
  ['a run has begun a second', ['focus', 1500, NOW + 90_200, true, none], 'running', '01:31'],
  ['a run lasts hours', ['focus', 7200, NOW + 7_200_000, true, none], 'running', '120:00'],
  ['the end has passed', ['focus', 1500, NOW - 1, true, none], 'finished', '00:00'],
  ['a run has no end', ['focus', 1500, 0, true, none], 'idle', '25:00'],
  ['a run has no end, but a rest', ['focus', 1500, 'soon', true, 61], 'paused', '01:01'],
  ['a run was paused at its very end', ['focus', 1500, none, false, 0], 'paused', '00:00'],
  ['the length is damaged', ['nap', -5, none, false, none], 'idle', '25:00'],
])('the timer shows its state when %s', (_case, values, state, formatted) => {
  expect(computeTimerStatus(values, NOW)).toMatchObject({ mode: 'focus', state, formatted });
});

test('the remaining part of the duration is never more than the whole', () => {
  // With a length of 300 s, 75 s left give 0.25, while 900 s would give 3 and are capped at 1.
  const fraction = (left: number) =>
    computeTimerStatus(['break', 300, null, false, left], NOW).fraction;
  expect([0, 75, 300, 900].map(fraction)).toEqual([0, 0.25, 1, 1]);
});
