import { SYNCED_STORAGE_KEYS } from '../../storage/syncKeys';
import { buildLongPatch } from '../known/buildSyncPatch';
import type { SyncContext, SyncFailure, SyncOperationResult } from '../known/syncTypes';
import { noteSent } from '../known/unsentChanges';
import { cutLongPatch } from '../send/cutPatch';
import { sendParts } from '../send/sendParts';
import { rememberDecision } from './syncDecision';

/** As this is older than every version, the next pull asks for all about the copy that was just sent. */
const BEFORE_ALL = '1970-01-01T00:00:00.000Z';

/** Sends the first copy to an account that has none. */
export async function pushLocalToCloudForUser(
  context: SyncContext,
  userId: string,
): Promise<SyncOperationResult> {
  const { host, isSyncingRef, checkAccount } = context;
  const { storage } = host;
  if (!host.isOnline() || !host.isSyncEnabled()) return;
  if (userId !== host.userId) return fail('account_changed');

  isSyncingRef.current = true;
  context.beginSyncIndicator('push');
  try {
    const refusal = await checkAccount();
    if (refusal) return fail(refusal);
    const values = Object.fromEntries(
      SYNCED_STORAGE_KEYS.map((key) => [key, storage.getItem(key)]),
    );
    const patch = await buildLongPatch(SYNCED_STORAGE_KEYS, { deletedKeys: new Set(), values });
    const parts = await cutLongPatch(patch, () => new Map());
    // Should the rest not get through, it follows at the next start, and nobody is asked what to keep.
    const { error } = await sendParts(context, parts, '', () => rememberDecision(host));
    if (error) {
      console.error('[Sync] Initial push error:', error);
      return fail('upload_error');
    }
    const change = await checkAccount();
    if (change) return fail(change);
    const arrived = SYNCED_STORAGE_KEYS.filter((key) => storage.getItem(key) === values[key]);
    context.forgetKeys(arrived);
    noteSent(storage, arrived);
    storage.setItem('nefo-sync-remote-updated-at', BEFORE_ALL);
    storage.setItem('nefo-sync-owner', userId);
    context.noteLastSync();
    return { success: true };
  } catch (error) {
    console.error('[Sync] Initial push failed:', error);
    return fail('upload_error');
  } finally {
    isSyncingRef.current = false;
    context.endSyncIndicator();
  }
}

const fail = (reason: SyncFailure) => ({ success: false, reason }) as const;
