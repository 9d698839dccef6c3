/*
 * Builds one request from the keys marked as changed and hands it to the host's beacon, without
 * awaiting anything. The account and cooldown checks come first and return a failure with a
 * reason. After them the result is undefined, whether a beacon was handed over or there was
 * nothing to send.
 */
import { readEgressCooldown } from '../../storage/egressCooldown';
import { SYNCED_STORAGE_KEYS, type SyncedStorageKey } from '../../storage/syncKeys';
import { buildSyncPatch } from '../known/buildSyncPatch';
import type { SyncContext, SyncOperationResult } from '../known/syncTypes';
import { cutPatch, toPatchRequest } from './cutPatch';

/** Sends the changes of a page that is about to close. They stay marked: nobody hears whether they arrive. */
export function sendWithPage({
  host,
  sessionRef,
  dirtyKeysRef,
  cloudCopy,
}: SyncContext): SyncOperationResult {
  const { storage, userId, now, sendBeacon } = host;
  const session = sessionRef.current;
  // A missing owner counts as the current user, so a stored id that differs from theirs is what
  // refuses here.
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
  if (keys.length && Object.keys(patch).length) {
    const seen = storage.getItem('nefo-sync-remote-updated-at') ?? '';
    const getKnown = (key: SyncedStorageKey) => cloudCopy.getRecords(key, seen);
    // Just the first part is sent, so the limit is infinite.
    const [part] = cutPatch(patch, getKnown, Number.POSITIVE_INFINITY);
    sendBeacon(toPatchRequest(part, seen), session.access_token);
  }
}
