/*
 * Plays sequences of timer changes against a fixed start and checks the mode, the remaining time
 * and the end. The functions under test take a state and a time and return a state, so no clock
 * has to be mocked. Between steps the state passes through its stored texts, which also proves
 * that nothing needed later is lost in storage.
 */
import { expect, test } from 'vitest';
import { readTimerState, type TimerState, writeTimerState } from '../../records/timer/timerState';
import {
  completeRun,
  dropMissedRun,
  getActualSeconds,
  getRemaining,
  hasEnded,
  isRunning,
  isSameRun,
  pauseRun,
  resetRun,
  selectDuration,
  startFocus,
  startRun,
  switchMode,
} from './timerRun';

const START = Date.parse('2026-09-18T10:00:00Z');
const minute = (minutes: number) => START + minutes * 60_000;

/**
 * Minutes count from `START`, not from the step before.
 */
type Step = [atMinute: number, change: (state: TimerState, now: number) => TimerState];

/**
 * Chooses an end at that minute. The length fits only if the step is taken at minute 0.
 */
const until = (minutes: number) => (state: TimerState) =>
  selectDuration(state, minutes, minute(minutes));
const choose = (minutes: number) => (state: TimerState) => selectDuration(state, minutes);
const autoBreak = (state: TimerState): TimerState => ({ ...state, autoBreak: true });

/** Writes and reads the state after each step, as if each were taken by a new window. */
const play = (steps: Step[]) =>
  steps.reduce((state, [at, change]) => {
    // Reading expects the texts in the order in which writing returns them, as the keys are
    // dropped here.
    const texts = writeTimerState(change(state, minute(at))).map(([, text]) => text);
    return readTimerState(texts);
  }, readTimerState([]));

// Expected values are the mode, whether it runs, and the minutes left. The default state starts
// with 25 minutes, but its usual length is 30, which appears once a run completes or a break ends
// without an interrupted run. A focus run interrupted at minute 10 saves 15 minutes; started again
// at 12, it has 14 left at 13. In the last case, the reset inside `startFocus` must drop the
// chosen end at minute 9, or 8 minutes would be left instead of 9.
test.each<[string, Step[], atMinute: number, expected: string]>([
  ['a first run lasts 25 minutes', [[0, startRun]], 10, 'focus, running, 15'],
  [
    'a pause keeps what is left',
    [
      [0, startRun],
      [10, pauseRun],
    ],
    60,
    'focus, still, 15',
  ],
  [
    'a paused run goes on',
    [
      [0, startRun],
      [10, pauseRun],
      [60, startRun],
    ],
    70,
    'focus, running, 5',
  ],
  [
    'a run can end at a chosen time',
    [
      [0, until(30)],
      [5, startRun],
    ],
    20,
    'focus, running, 10',
  ],
  [
    'a pause does not move a chosen end',
    [
      [0, until(30)],
      [0, startRun],
      [10, pauseRun],
    ],
    20,
    'focus, still, 10',
  ],
  [
    'nor does continuing the run',
    [
      [0, until(30)],
      [0, startRun],
      [10, pauseRun],
      [20, startRun],
    ],
    20,
    'focus, running, 10',
  ],
  [
    'a new length replaces a paused run',
    [
      [0, startRun],
      [9, pauseRun],
      [9, choose(40)],
    ],
    9,
    'focus, still, 40',
  ],
  [
    'a running run keeps its length',
    [
      [0, startRun],
      [9, choose(40)],
    ],
    9,
    'focus, running, 16',
  ],
  [
    'a break interrupts',
    [
      [0, startRun],
      [10, switchMode],
    ],
    10,
    'break, still, 5',
  ],
  [
    'focus comes back',
    [
      [0, startRun],
      [10, switchMode],
      [12, switchMode],
    ],
    12,
    'focus, still, 15',
  ],
  [
    'an interrupted focus run lasts for its remaining time',
    [
      [0, startRun],
      [10, switchMode],
      [12, switchMode],
      [12, startRun],
    ],
    13,
    'focus, running, 14',
  ],
  [
    'a second break keeps that remaining time',
    [
      [0, startRun],
      [10, switchMode],
      [11, switchMode],
      [12, switchMode],
      [13, switchMode],
    ],
    13,
    'focus, still, 15',
  ],
  [
    'a reset gives the whole length back',
    [
      [0, startRun],
      [10, switchMode],
      [12, switchMode],
      [12, resetRun],
    ],
    12,
    'focus, still, 25',
  ],
  [
    'a break before the start interrupts no run',
    [
      [0, switchMode],
      [0, switchMode],
    ],
    0,
    'focus, still, 30',
  ],
  [
    'the next run has the usual length',
    [
      [0, startRun],
      [25, completeRun],
    ],
    25,
    'focus, still, 30',
  ],
  [
    'a break follows if the user chose so',
    [
      [0, autoBreak],
      [0, startRun],
      [25, completeRun],
    ],
    25,
    'break, still, 5',
  ],
  [
    'a command starts focus in a break',
    [
      [0, until(9)],
      [0, switchMode],
      [0, (state, now) => startFocus(state, 600, now)],
    ],
    1,
    'focus, running, 9',
  ],
])('%s', (_rule, steps, at, expected) => {
  const state = play(steps);
  const remaining = getRemaining(state, minute(at)) / 60;
  expect([state.mode, isRunning(state) ? 'running' : 'still', remaining].join(', ')).toBe(expected);
});

// `ended` is the minute of the end and `actual` the minutes really run. With a fixed length, 10
// minutes run before a pause leave 15, so a restart at 15 ends at 30. With a chosen end at 30, a
// pause from 10 to 20 leaves 10 and 10, so 20.
test.each<[string, Step[], ended: number, actual: number]>([
  [
    'a run of fixed length ends later for a pause',
    [
      [0, startRun],
      [10, pauseRun],
      [15, startRun],
    ],
    30,
    25,
  ],
  [
    'a run with a chosen end ends then, and its pause does not count',
    [
      [0, until(30)],
      [0, startRun],
      [10, pauseRun],
      [20, startRun],
    ],
    30,
    20,
  ],
  [
    'a run with a chosen end ends even while it is paused',
    [
      [0, until(30)],
      [0, startRun],
      [10, pauseRun],
    ],
    30,
    10,
  ],
  [
    'a chosen end that has passed ends the run at once',
    [
      [0, until(30)],
      [45, startRun],
    ],
    45,
    0,
  ],
])('%s', (_rule, steps, ended, actual) => {
  const state = play(steps);
  // Skipped for the run started at 45 towards minute 30, which had ended before it began. Its
  // negative running time is limited to 0.
  if (actual) expect(hasEnded(state, minute(ended) - 1)).toBe(false);
  // The end is inclusive: a run has ended at the very millisecond of `endTime`.
  expect(hasEnded(state, minute(ended))).toBe(true);
  // The computer may have slept, so that the end is noticed hours later.
  expect(getActualSeconds(state, minute(ended + 600))).toBe(actual * 60);
});

test('a new window continues a run, and keeps one that ended only if its end was chosen', () => {
  const run = play([[0, startRun]]);
  const towards = play([
    [0, until(25)],
    [0, startRun],
  ]);
  // Compares by content, since a run that goes on is returned as a copy.
  expect(dropMissedRun(run, minute(24))).toEqual(run);
  expect(dropMissedRun(run, minute(25))).toMatchObject({ active: false, endTime: null });
  // A run with a chosen end comes back as the same object, even 875 minutes late, so its alert can
  // still follow.
  expect(dropMissedRun(towards, minute(900))).toBe(towards);
});

// At minute 26 the run of 25 minutes is over. Dropping it clears `endTime` but keeps
// `runningSince` in the session, by which it is recognised. A pause sets `runningSince` to null,
// and a reset or completion removes the session, so those count as a stop.
test.each<[string, (state: TimerState, now: number) => TimerState, boolean]>([
  ['dropped', dropMissedRun, true],
  ['paused', pauseRun, false],
  ['reset', resetRun, false],
  ['completed', completeRun, false],
])('a suspended window finds its run %s', (_change, change, expected) => {
  const run = play([[0, startRun]]);
  expect(isSameRun(run, change(run, minute(26)))).toBe(expected);
});
