import { readStored } from '../../records/read/readStored';
import { TIMER_ALERT_KEY, type TimerAlert } from '../../records/timer/readAlert';
import { parseOr, readText, writeText } from '../../storage/storedText';

const CLAIM_KEY = 'nefo-timer-last-completed';

export function readTimerAlert(text = readText(TIMER_ALERT_KEY)): TimerAlert | null {
  return readStored<TimerAlert | null>(TIMER_ALERT_KEY, parseOr(text, null), null);
}

/** Answers false when a window has announced this end already. Throws when storage is full. */
export function postTimerAlert({ id, mode, strong, actualSeconds }: TimerAlert): boolean {
  const claimed = readText(CLAIM_KEY);
  if (claimed === String(id)) return false;
  writeText(CLAIM_KEY, String(id));
  try {
    writeText(TIMER_ALERT_KEY, JSON.stringify({ id, mode, strong, actualSeconds }));
  } catch (error) {
    // Or this end could never be announced.
    writeText(CLAIM_KEY, claimed);
    throw error;
  }
  return true;
}

/** With an id, only that alert. */
export function clearTimerAlert(id?: number) {
  const alert = readTimerAlert();
  if (alert && (id ?? alert.id) === alert.id) writeText(TIMER_ALERT_KEY, 'null');
}
