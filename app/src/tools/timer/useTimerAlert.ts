import { useMemo } from 'react';
import { readTimerAlert, TIMER_ALERT_KEY, type TimerAlert } from './timerAlert';
import { useStoredTexts } from './useStoredTexts';

const KEYS = [TIMER_ALERT_KEY];

export function useTimerAlert(): TimerAlert | null {
  const texts = useStoredTexts(KEYS);
  return useMemo(() => readTimerAlert(texts[0] ?? null), [texts]);
}
