import { useReducer } from 'react';
import { parseOr } from '../../storage/storedText';
import {
  computeTimerStatus,
  TIMER_STATE_DEFAULTS,
  TIMER_STATE_KEYS,
  type TimerStatus,
  toPositive,
} from './timerStatus';
import { SECOND, useBeat } from './useBeat';
import { useStoredTexts } from './useStoredTexts';

/** The timer for a screen that shows it and changes nothing. */
export function useTimerStatus(): TimerStatus {
  const texts = useStoredTexts(TIMER_STATE_KEYS);
  const values = texts.map((text, index) => parseOr<unknown>(text, TIMER_STATE_DEFAULTS[index]));
  const status = computeTimerStatus(values, Date.now());

  const [, renew] = useReducer((count: number) => count + 1, 0);
  useBeat(renew, toPositive(values[2]), status.state === 'running' ? SECOND : null);
  return status;
}
