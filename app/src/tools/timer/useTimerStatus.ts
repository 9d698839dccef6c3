/*
 * Computes the status from stored texts during each render. A change in storage renders it again,
 * and so does a beat each second while the timer runs.
 */
import { useReducer } from 'react';
import { readStored } from '../../records/read/readStored';
import {
  computeTimerStatus,
  TIMER_STATE_DEFAULTS,
  TIMER_STATE_KEYS,
  type TimerStatus,
  toPositive,
} from '../../records/timer/timerStatus';
import { parseOr } from '../../storage/storedText';
import { SECOND, useBeat } from './useBeat';
import { useStoredTexts } from './useStoredTexts';

/** The state of the timer for a screen that only shows it. */
export function useTimerStatus(): TimerStatus {
  const texts = useStoredTexts(TIMER_STATE_KEYS);
  const values = TIMER_STATE_KEYS.map((key, index) => {
    const fallback = TIMER_STATE_DEFAULTS[index];
    return readStored<unknown>(key, parseOr<unknown>(texts[index] ?? null, fallback), fallback);
  });
  const status = computeTimerStatus(values);

  const [, renew] = useReducer((count: number) => count + 1, 0);
  // The third stored value serves as the end that the beats count towards. Null stops them unless
  // the timer is running.
  useBeat(renew, toPositive(values[2]), status.state === 'running' ? SECOND : null);
  return status;
}
