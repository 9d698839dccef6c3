import { isRecord } from '../../utils/isRecord';
import { aFlag, aNumber, anId, oneOf, readFields } from '../read/readFields';
import type { TimerMode } from './timerStatus';

/** Stored when a run has ended, until the user answers. The id is the time of the end. */
export type TimerAlert = {
  id: number;
  mode: TimerMode;
  /** Whether the alert rings until it is answered. */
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
