import { readStored } from '../../records/read/readStored';
import { TIMER_ALERT_KEY, type TimerAlert } from '../../records/timer/readAlert';
import { parseOr, readText, writeText } from '../../storage/storedText';

const CLAIM_KEY = 'nefo-timer-last-completed';

export function readTimerAlert(text = readText(TIMER_ALERT_KEY)): TimerAlert | null {
  return readStored<TimerAlert | null>(TIMER_ALERT_KEY, parseOr(text, null), null);
}

/** Announces the end of a run. False if a window did so already. Throws if storage is full. */
export function postTimerAlert({ id, mode, strong, actualSeconds }: TimerAlert): boolean {
  const claimed = readText(CLAIM_KEY);
  if (claimed === String(id)) return false;
  writeText(CLAIM_KEY, String(id));
  try {
    writeText(TIMER_ALERT_KEY, JSON.stringify({ id, mode, strong, actualSeconds }));
  } catch (error) {
    // Otherwise no window could announce this end any more.
    writeText(CLAIM_KEY, claimed);
    throw error;
  }
  return true;
}

/** Clears the alert. With an id, only if it is the alert of that run. */
export function clearTimerAlert(id?: number) {
  const alert = readTimerAlert();
  if (alert && (id ?? alert.id) === alert.id) writeText(TIMER_ALERT_KEY, 'null');
}
