import { parseOr } from '../../storage/storedText';
import { SYNCED_STORAGE_KEYS, type SyncedStorageKey } from '../../storage/syncKeys';
import type { StartupAnswer, SyncFailure, SyncHost, SyncStorage } from './syncTypes';

/**
 * Holds for each synced key the time of the last change that has reached the account. `nefo-sync-meta` holds the
 * time of the last change on this device.
 */
export const SENT_KEY = 'nefo-sync-sent';

type Times = Readonly<Record<string, unknown>>;

const readTimes = (storage: Pick<SyncStorage, 'getItem'>, key: string): Times =>
  Object(parseOr<unknown>(storage.getItem(key), null));

/** The keys that were changed on this device, in any window, since the account last got them. */
export function listUnsentKeys(storage: Pick<SyncStorage, 'getItem'>): SyncedStorageKey[] {
  const changed = readTimes(storage, 'nefo-sync-meta');
  const sent = readTimes(storage, SENT_KEY);
  return SYNCED_STORAGE_KEYS.filter((key) => changed[key] && changed[key] !== sent[key]);
}

/** Notes that the account has the last change of these keys, beside what was noted as `known` before. */
export function noteSent(
  storage: Pick<SyncStorage, 'getItem' | 'setItem'>,
  keys: readonly SyncedStorageKey[],
  known = readTimes(storage, SENT_KEY),
) {
  const changed = readTimes(storage, 'nefo-sync-meta');
  const sent = { ...known, ...Object.fromEntries(keys.map((key) => [key, changed[key]])) };
  try {
    storage.setItem(SENT_KEY, JSON.stringify(sent));
  } catch {
    // Without room for the note, these changes count as unsent until the next sync.
  }
}

/** Holds the time since when changes could not be sent. */
export const FAILED_KEY = 'nefo-sync-failed-since';

/** A sync that ends like this is continued by another window or a later turn, or is not wanted any more. */
const PASSING: readonly SyncFailure[] = [
  'busy',
  'turn_ended',
  'account_changed',
  'local_cleared',
  'local_changed',
];

/** Tells the sync button whether changes can be sent, and stores it for the time after a reload. */
export function noteOutcome(
  { storage, now, dispatch }: Pick<SyncHost, 'storage' | 'now' | 'dispatch'>,
  result: StartupAnswer,
) {
  if (!result || !('success' in result)) return;
  const since = storage.getItem(FAILED_KEY);
  if (result.success) {
    if (since !== null) storage.removeItem(FAILED_KEY);
    // A full storage may not have taken the time, so this window may show a failure all the same.
    dispatch({ type: 'SET_FAILED_SINCE', value: null });
  } else if (since === null && !PASSING.includes(result.reason) && listUnsentKeys(storage).length) {
    const value = new Date(now()).toISOString();
    dispatch({ type: 'SET_FAILED_SINCE', value });
    try {
      storage.setItem(FAILED_KEY, value);
    } catch {
      // Without room for it, the next start has to find out anew.
    }
  }
}
