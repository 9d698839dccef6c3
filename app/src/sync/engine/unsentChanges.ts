import { parseOr } from '../../storage/storedText';
import { SYNCED_STORAGE_KEYS, type SyncedStorageKey } from '../../storage/syncKeys';
import type { StartupAnswer, SyncFailure, SyncHost, SyncStorage } from './syncEngine';

/** For each key the time of its last change that the account has. `nefo-sync-meta` has those of all changes. */
export const SENT_KEY = 'nefo-sync-sent';

type Times = Readonly<Record<string, unknown>>;

const readTimes = (storage: Pick<SyncStorage, 'getItem'>, key: string): Times =>
  Object(parseOr<unknown>(storage.getItem(key), null));

/** What the user has changed on this device, in any window, and the account does not have yet. */
export function listUnsentKeys(storage: Pick<SyncStorage, 'getItem'>): SyncedStorageKey[] {
  const changed = readTimes(storage, 'nefo-sync-meta');
  const sent = readTimes(storage, SENT_KEY);
  return SYNCED_STORAGE_KEYS.filter((key) => changed[key] && changed[key] !== sent[key]);
}

/** The account has all of these now. What was known of the other keys holds only with `known`. */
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

/** Since when no sync has gone well, as long as it keeps changes from the account. */
export const FAILED_KEY = 'nefo-sync-failed-since';

/** Another window or turn goes on where these end, or there is nothing to send any more. */
const PASSING: readonly SyncFailure[] = [
  'busy',
  'turn_ended',
  'account_changed',
  'local_cleared',
  'local_changed',
];

/** Keeps for the button how the last sync went, also for the time after a reload. */
export function noteOutcome(
  { storage, now, dispatch }: Pick<SyncHost, 'storage' | 'now' | 'dispatch'>,
  result: StartupAnswer,
) {
  if (!result || !('success' in result)) return;
  const since = storage.getItem(FAILED_KEY);
  if (result.success) {
    if (since === null) return;
    storage.removeItem(FAILED_KEY);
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
