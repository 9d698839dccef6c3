/*
 * Builds one patch from the keys marked as changed and hands it to the host's beacon without
 * waiting. Before that, the session and the stored owner must both match the current user, and no
 * cooldown may be running.
 */
import { readEgressCooldown } from '../../storage/egressCooldown';
import { SYNCED_STORAGE_KEYS } from '../../storage/syncKeys';
import { buildSyncPatch } from './buildSyncPatch';
import type { SyncContext, SyncOperationResult } from './syncEngine';

/** Sends the changes of a page that is about to close. They stay marked: nobody hears whether they arrive. */
export function sendWithPage({ host, sessionRef, dirtyKeysRef }: SyncContext): SyncOperationResult {
  const { storage, userId, now, sendBeacon } = host;
  const session = sessionRef.current;
  // With no owner stored, the data counts as the current user's.
  const owner = storage.getItem('nefo-sync-owner') ?? userId;
  if (session?.user.id !== userId || owner !== userId) {
    return { success: false, reason: 'account_changed' };
  }
  if (readEgressCooldown(`sync:${userId}`, storage, now())) {
    return { success: false, reason: 'egress_limit' };
  }
  const keys = [...dirtyKeysRef.current];
  const values = Object.fromEntries(SYNCED_STORAGE_KEYS.map((key) => [key, storage.getItem(key)]));
  const patch = buildSyncPatch(keys, { values });
  // Without marked keys or with an empty patch, nothing is sent and the result is undefined, just
  // as after a beacon.
  if (keys.length && Object.keys(patch).length) {
    const seen = storage.getItem('nefo-sync-remote-updated-at') ?? '';
    sendBeacon(patch, seen, session.access_token);
  }
}
