import { parseOr } from '../../storage/storedText';
import { isRecord } from '../../utils/isRecord';
import type { SyncContext } from './syncEngine';

/** Takes everything of the user's off this device. The cloud keeps its copy. */
export async function clearLocalSyncData(context: SyncContext) {
  const { host, downloader, writeSyncedValue } = context;
  const { storage, userId } = host;
  // Nobody need be signed in for this.
  const owner = userId || storage.getItem('nefo-sync-owner');
  try {
    if (owner) await downloader.clear(owner);
  } catch (error) {
    console.warn('[Sync] Could not clear download checkpoint', error);
  }

  for (const key of storage.keys()) {
    if (key.startsWith('nefo-') && !isKept(key, storage.getItem(key))) writeSyncedValue(key, null);
  }
  storage.setItem('nefo-sync-local-cleared-at', String(host.now()));
  context.forgetChanges();
  host.dispatch({ type: 'SET_LAST_SYNC', value: null });
}

function isKept(key: string, text: string | null): boolean {
  // Whoever has switched the usage statistics off finds them off.
  if (key === 'nefo-send-stats') return text === 'false';
  if (key !== 'nefo-reframer-thoughts-v7') return false;
  // So many are a set to start from, as the application brings along.
  const thoughts = parseOr<unknown>(text, null);
  return (
    Array.isArray(thoughts) &&
    thoughts.length >= 8 &&
    thoughts.every(
      (thought) =>
        isRecord(thought) && typeof thought.neg === 'string' && typeof thought.pos === 'string',
    )
  );
}
