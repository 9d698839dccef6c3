import { isRecord } from '../../utils/isRecord';
import { TIMER_STATE_DEFAULTS, type TimerMode, toPositive } from './timerStatus';

/** Instants are in milliseconds, lengths in seconds unless their names say minutes. */
export type TimerState = {
  endTime: number | null;
  session: TimerSession | null;
  pausedLeft: number | null;
  mode: TimerMode;
  /** Of the current run, or of the next one. */
  duration: number;
  /** Where the next run is to end, when an instant was chosen and no length. */
  untilTarget: number | null;
  /** The focus run that a break interrupted. */
  savedFocus: SavedFocus | null;
  customMinutes: number;
  breakMinutes: number;
  autoBreak: boolean;
  showClock: boolean;
  tickSound: boolean;
  tickVolume: number;
  active: boolean;
};

/** The record of a run, by which its end knows how long it really ran. */
export type TimerSession = {
  /** A run of one kind ends after its time of running, the other at its deadline, paused or not. */
  kind: 'duration' | 'until';
  deadline: number | null;
  /** Before the current stretch, which began at `runningSince`. */
  elapsedMs: number;
  runningSince: number | null;
};

export type SavedFocus = {
  timeLeft: number;
  duration: number;
  /** The next run takes it up, and is only as long as what was left. */
  isNext?: boolean;
};

type Field = keyof TimerState;

/**
 * Keys reach other windows one by one, in this order: the run and its end come first and the switch
 * last, so that no window sees a run with the end of another.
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

/** By key. */
export const TIMER_READERS = Object.fromEntries(Object.values(FIELDS));

/** Takes the stored texts in the order of `TIMER_KEYS`. Whatever is damaged falls back on its own. */
export function readTimerState(texts: readonly (string | null)[]): TimerState {
  const values = NAMES.map((name, index) => [name, FIELDS[name][1](parse(texts[index]))]);
  return Object.fromEntries(values);
}

/** The texts to store, by key. */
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

/** An instant or a length. The one after the other still has to be a date. */
function toTime(value: unknown): number | null {
  const time = toPositive(value);
  return time !== null && time <= LONGEST_TIME ? time : null;
}
const LONGEST_TIME = 8e12;

/** No run that can be chosen is longer than a day. */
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
