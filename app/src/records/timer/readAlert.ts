import { isRecord } from '../../utils/isRecord';
import { aFlag, aNumber, anId, oneOf, readFields } from '../read/readFields';
import type { TimerMode } from './timerStatus';

/** A run has ended, and the user has not answered yet. Its id is the instant of the end. */
export type TimerAlert = {
  id: number;
  mode: TimerMode;
  /** It rings until it is answered. */
  strong: boolean;
  actualSeconds: number;
};

export const TIMER_ALERT_KEY = 'nefo-timer-alert';

export function readAlert(stored: unknown): TimerAlert | null {
  if (!isRecord(stored)) return null;
  const alert = readFields<TimerAlert>(stored, FIELDS);
  return alert.id && alert.mode ? alert : null;
}

const FIELDS = {
  id: anId,
  mode: oneOf('focus', 'break'),
  strong: aFlag,
  actualSeconds: aNumber(0),
};
