import { isRecord } from '../../utils/isRecord';
import { TIMER_STATE_DEFAULTS, type TimerMode, toPositive } from './timerStatus';

/** Times are in milliseconds, and lengths in seconds, unless the name says minutes. */
export type TimerState = {
  endTime: number | null;
  session: TimerSession | null;
  pausedLeft: number | null;
  mode: TimerMode;
  /** The length of the current run, or of the next one. */
  duration: number;
  /** The time at which the next run shall end, if the user has chosen a time instead of a length. */
  untilTarget: number | null;
  /** The focus run that a break has interrupted. */
  savedFocus: SavedFocus | null;
  customMinutes: number;
  breakMinutes: number;
  autoBreak: boolean;
  showClock: boolean;
  tickSound: boolean;
  tickVolume: number;
  active: boolean;
};

/** The record of a run, from which its real length is known at its end. */
export type TimerSession = {
  /**
   * A run of the kind `duration` ends after running for its length, without pauses. One of the kind
   * `until` ends at its deadline, even if it was paused.
   */
  kind: 'duration' | 'until';
  deadline: number | null;
  /** How long the run lasted before `runningSince`. */
  elapsedMs: number;
  runningSince: number | null;
};

export type SavedFocus = {
  timeLeft: number;
  duration: number;
  /** Whether the next run continues this one. It is then only as long as the time that was left. */
  isNext?: boolean;
};

type Field = keyof TimerState;

/**
 * The keys in the order in which they are written. Other windows receive them one by one. The run and
 * its end come first, and whether the timer is active comes last, so that no window shows a run with
 * the end of another one.
 */
const FIELDS: { [Name in Field]: [key: string, read: (value: unknown) => TimerState[Name]] } = {
  session: ['nefo-timer-session', readSession],
  endTime: ['nefo-timer-endtime', toTime],
  pausedLeft: ['nefo-timer-paused-left', (value) => (value === 0 ? 0 : toTime(value))],
  mode: ['nefo-timer-mode', (value) => (value === 'break' ? 'break' : 'focus')],
  duration: ['nefo-timer-session-duration', (value) => toTime(value) ?? TIMER_STATE_DEFAULTS[1]],
  untilTarget: ['nefo-timer-until-target', toTime],
  savedFocus: ['nefo-timer-saved-focus', readSavedFocus],
  customMinutes: ['nefo-timer-custom-duration', (value = 30) => toMinutes(value)],
  breakMinutes: ['nefo-timer-break-duration', (value = 5) => toMinutes(value)],
  autoBreak: ['nefo-timer-auto-break', (value) => value === true],
  showClock: ['nefo-timer-show-clock', (value) => value !== false],
  tickSound: ['nefo-timer-tick-sound', (value) => value === true],
  tickVolume: ['nefo-timer-tick-volume', (value = 0.8) => Math.min(1, toPositive(value) ?? 0)],
  active: ['nefo-timer-active', (value) => value === true],
};

const NAMES = Object.keys(FIELDS) as Field[];

export const TIMER_KEYS = NAMES.map((name) => FIELDS[name][0]);

/** The readers by their keys. */
export const TIMER_READERS = Object.fromEntries(Object.values(FIELDS));

/**
 * Reads the stored texts, in the order of `TIMER_KEYS`. Each damaged value is replaced by its default.
 */
export function readTimerState(texts: readonly (string | null)[]): TimerState {
  const values = NAMES.map((name, index) => [name, FIELDS[name][1](parse(texts[index]))]);
  return Object.fromEntries(values);
}

/** The texts to store, by their keys. */
export function writeTimerState(state: TimerState): [key: string, text: string][] {
  return NAMES.map((name) => [FIELDS[name][0], JSON.stringify(state[name])]);
}

function parse(text: string | null | undefined): unknown {
  try {
    return text ? JSON.parse(text) : undefined;
  } catch {
    return undefined;
  }
}

/** Reads a time or a length. The limit leaves room for both, so that their sum is still a valid date. */
function toTime(value: unknown): number | null {
  const time = toPositive(value);
  return time !== null && time <= LONGEST_TIME ? time : null;
}
const LONGEST_TIME = 8e12;

/** No run can be longer than a day. */
function toMinutes(value: unknown): number {
  const minutes = toPositive(value) ?? 0;
  return minutes <= 1440 ? minutes : 0;
}

function readSession(value: unknown): TimerSession | null {
  if (!isRecord(value)) return null;
  const instant = value.kind === 'until' ? toTime(value.deadline) : null;
  return {
    kind: instant === null ? 'duration' : 'until',
    deadline: instant,
    elapsedMs: toTime(value.elapsedMs) ?? 0,
    runningSince: toTime(value.runningSince),
  };
}

function readSavedFocus(value: unknown): SavedFocus | null {
  if (!isRecord(value)) return null;
  const { timeLeft, duration, isNext } = value;
  const [left, length] = [toTime(timeLeft), toTime(duration)];
  if (!left || !length || left >= length) return null;
  return { timeLeft: left, duration: length, ...(isNext === true && { isNext }) };
}
