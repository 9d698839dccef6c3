import { isOfFormerUser } from '../../storage/formerUser';
import { parseOr } from '../../storage/storedText';
import { isRecord } from '../../utils/isRecord';
import type { SyncContext } from '../known/syncTypes';

type Context = Pick<SyncContext, 'host' | 'downloader' | 'forgetChanges'>;

/** Takes everything of the user's off this device. The cloud keeps its copy. */
export const clearLocalSyncData = (context: Context) =>
  clearDevice(context, (key, text) =>
    key.startsWith('nefo-') ? !isSetToStartFrom(key, text) : isOfFormerUser(key),
  );

/** Takes everything of another user's off this device, which belongs to this one from now on. */
export async function takeOverDevice(context: Context) {
  const { storage, userId } = context.host;
  const former = storage.getItem('nefo-sync-owner');
  // Windows of the former user close at once.
  storage.setItem('nefo-sync-owner', userId);
  await clearDevice(context, isOfFormerUser, former);
}

async function clearDevice(
  { host, downloader, forgetChanges }: Context,
  isGone: (key: string, text: string | null) => boolean,
  owner = host.storage.getItem('nefo-sync-owner'),
) {
  const { storage, userId, now, dispatch } = host;
  clearTexts();
  try {
    // Downloads that were cut are removed without a session, so this also works after signing out.
    for (const id of [owner, userId]) if (id) await downloader.clear(id);
  } catch (error) {
    console.warn('[Sync] Could not clear download checkpoint', error);
  }
  await host.clearRest?.();
  // Until another window hears that the device is cleared, it may still write something.
  clearTexts();
  forgetChanges();
  dispatch({ type: 'SET_LAST_SYNC', value: null });

  function clearTexts() {
    for (const key of storage.keys()) {
      const text = storage.getItem(key);
      // If the user has switched the usage statistics off, they stay off.
      const isKept = key === 'nefo-send-stats' && text === 'false';
      if (/^(nefo|tavrin)-/.test(key) && !isKept && isGone(key, text)) storage.removeItem(key);
    }
    storage.setItem('nefo-sync-local-cleared-at', String(now()));
  }
}

/** Whether this is the set of thoughts that the reframer starts with, which are at least eight. */
function isSetToStartFrom(key: string, text: string | null): boolean {
  if (key !== 'nefo-reframer-thoughts-v7') return false;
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
