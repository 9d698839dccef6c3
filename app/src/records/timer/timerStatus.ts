import { toNumber } from '../toNumber';

/** The keys that a screen needs to show the timer. Their values go into `computeTimerStatus`. */
export const TIMER_STATE_KEYS = [
  'nefo-timer-mode',
  'nefo-timer-session-duration',
  'nefo-timer-endtime',
  'nefo-timer-active',
  'nefo-timer-paused-left',
] as const;

export const TIMER_STATE_DEFAULTS = ['focus', 1500, null, false, null] as const;

export type TimerMode = 'focus' | 'break';

export type TimerStatus = {
  mode: TimerMode;
  /** In seconds, like `remaining`. */
  duration: number;
  remaining: number;
  /** `finished` means that a run has ended and no window has announced it yet. */
  state: 'running' | 'finished' | 'paused' | 'idle';
  /** The remaining part of the duration, from 1 down to 0. */
  fraction: number;
  formatted: string;
};

export function computeTimerStatus(
  [mode, length, end, active, left]: readonly unknown[],
  now = Date.now(),
): TimerStatus {
  const duration = toPositive(length) ?? TIMER_STATE_DEFAULTS[1];
  const endTime = active === true ? toPositive(end) : null;
  const pausedLeft = left === null ? null : left === 0 ? 0 : toPositive(left);

  const seconds = endTime === null ? (pausedLeft ?? duration) : (endTime - now) / 1000;
  const remaining = Math.max(0, Math.ceil(seconds));
  const runs = remaining > 0 ? 'running' : 'finished';
  return {
    mode: mode === 'break' ? 'break' : 'focus',
    duration,
    remaining,
    state: endTime !== null ? runs : pausedLeft !== null ? 'paused' : 'idle',
    fraction: Math.min(1, remaining / duration),
    formatted: formatSeconds(remaining),
  };
}

/** Formats minutes and seconds. The minutes continue after 59. */
export function formatSeconds(seconds: number): string {
  return [Math.floor(seconds / 60), seconds % 60]
    .map((part) => String(part).padStart(2, '0'))
    .join(':');
}

export function toPositive(value: unknown): number | null {
  const number = toNumber(value);
  return Number.isFinite(number) && number > 0 ? number : null;
}
