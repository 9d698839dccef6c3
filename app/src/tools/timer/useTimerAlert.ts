/*
 * Turns the stored text of the alert into an object, and parses it again only when that text
 * changes.
 */
import { useMemo } from 'react';
import { TIMER_ALERT_KEY, type TimerAlert } from '../../records/timer/readAlert';
import { readTimerAlert } from './timerAlert';
import { useStoredTexts } from './useStoredTexts';

const KEYS = [TIMER_ALERT_KEY];

export function useTimerAlert(): TimerAlert | null {
  const texts = useStoredTexts(KEYS);
  return useMemo(() => readTimerAlert(texts[0] ?? null), [texts]);
}
