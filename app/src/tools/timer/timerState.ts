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
  endTime: ['nefo-timer-endtime', toPositive],
  pausedLeft: ['nefo-timer-paused-left', (value) => (value === 0 ? 0 : toPositive(value))],
  mode: ['nefo-timer-mode', (value) => (value === 'break' ? 'break' : 'focus')],
  duration: [
    'nefo-timer-session-duration',
    (value) => toPositive(value) ?? TIMER_STATE_DEFAULTS[1],
  ],
  untilTarget: ['nefo-timer-until-target', toPositive],
  savedFocus: ['nefo-timer-saved-focus', readSavedFocus],
  customMinutes: ['nefo-timer-custom-duration', (value = 30) => toPositive(value) ?? 0],
  breakMinutes: ['nefo-timer-break-duration', (value = 5) => toPositive(value) ?? 0],
  autoBreak: ['nefo-timer-auto-break', (value) => value === true],
  showClock: ['nefo-timer-show-clock', (value) => value !== false],
  tickSound: ['nefo-timer-tick-sound', (value) => value === true],
  tickVolume: ['nefo-timer-tick-volume', (value = 0.8) => Math.min(1, toPositive(value) ?? 0)],
  active: ['nefo-timer-active', (value) => value === true],
};

const NAMES = Object.keys(FIELDS) as Field[];

export const TIMER_KEYS = NAMES.map((name) => FIELDS[name][0]);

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

function readSession(value: unknown): TimerSession | null {
  if (typeof value !== 'object' || value === null) return null;
  const { kind, deadline, elapsedMs, runningSince } = value as Record<string, unknown>;
  const instant = kind === 'until' ? toPositive(deadline) : null;
  return {
    kind: instant === null ? 'duration' : 'until',
    deadline: instant,
    elapsedMs: toPositive(elapsedMs) ?? 0,
    runningSince: toPositive(runningSince),
  };
}

function readSavedFocus(value: unknown): SavedFocus | null {
  if (typeof value !== 'object' || value === null) return null;
  const { timeLeft, duration, isNext } = value as Record<string, unknown>;
  const [left, length] = [toPositive(timeLeft), toPositive(duration)];
  if (!left || !length || left >= length) return null;
  return { timeLeft: left, duration: length, ...(isNext === true && { isNext }) };
}
