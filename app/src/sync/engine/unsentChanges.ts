import { parseOr } from '../../storage/storedText';
import { SYNCED_STORAGE_KEYS, type SyncedStorageKey } from '../../storage/syncKeys';
import type { SyncStorage } from './syncEngine';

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
