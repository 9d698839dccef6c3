import { toSendable } from '../../records/toSendable';
import { readEgressCooldown } from '../../storage/egressCooldown';
import { SYNCED_STORAGE_KEYS, type SyncedStorageKey } from '../../storage/syncKeys';
import { isRecord } from '../../utils/isRecord';
import { isLackOfRoom } from '../../utils/putText';
import { buildLongPatch, parseStoredJson } from '../known/buildSyncPatch';
import { readDeltaManifest, readSyncedRawValues, storeDeltaManifest } from '../known/readSynced';
import { showTransferred } from '../known/showTransferred';
import type { SyncContext, SyncFailure, SyncNotice, SyncOperationResult } from '../known/syncTypes';
import { noteSent } from '../known/unsentChanges';
import { cutLongPatch } from './cutPatch';
import { sendParts } from './sendParts';

type SendOptions = {
  /** All keys, and not only what has changed. */
  force: boolean;
  notify: SyncNotice;
  /** The version of the cloud's copy that this device has merged. */
  seen: string;
  /** Whether nobody tries again at once. */
  isLast: boolean;
};

type SentTexts = Readonly<Record<string, string | null>>;

const META_KEY = 'nefo-sync-meta';

/** `unseen` when another device was faster: its changes are to be merged before these can be sent. */
export async function sendChanges(
  context: SyncContext,
  options: SendOptions,
): Promise<SyncOperationResult | 'unseen'> {
  const { host, isSyncingRef } = context;
  if (isSyncingRef.current) return fail('busy');
  const failure = await context.checkAccount();
  if (failure) return fail(failure);
  if (isSyncingRef.current) return fail('busy');
  if (readEgressCooldown(`sync:${host.userId}`, host.storage, host.now())) {
    return fail('egress_limit');
  }

  isSyncingRef.current = true;
  context.beginSyncIndicator('push');
  try {
    return await send(context, options);
  } catch (error) {
    console.error('[Sync] Push failed:', error);
    return report(context, options.notify, error);
  } finally {
    isSyncingRef.current = false;
    host.dispatch({ type: 'END_SYNC' });
  }
}

async function send(context: SyncContext, { force, notify, seen, isLast }: SendOptions) {
  const { storage, showToast } = context.host;
  const dirtyKeys = context.dirtyKeysRef.current;
  context.promotePendingCrossTabKeys();
  const keys = force ? SYNCED_STORAGE_KEYS : [...dirtyKeys];
  mendTexts(context, keys);

  const texts = readSyncedRawValues(storage);
  const values: SentTexts = Object.fromEntries(
    SYNCED_STORAGE_KEYS.map((key, index) => [key, texts[index] ?? null]),
  );
  const deletedKeys = new Set([...dirtyKeys].filter((key) => values[key] === null));
  const patch = await buildLongPatch(keys, { deletedKeys, values });
  if (!keys.length || !Object.keys(patch).length) {
    context.forgetChanges();
    if (notify === true) showToast({ kind: 'no_change', direction: 'push' });
    return;
  }

  const { cloudCopy } = context;
  // Without a version to build on, the cloud takes changes only while it has nothing.
  const getKnown = (key: SyncedStorageKey) =>
    seen ? cloudCopy.getRecords(key, seen) : new Map<string, unknown>();
  const parts = await cutLongPatch(patch, isLast ? () => null : getKnown);
  let known = seen;
  const { version, error } = await sendParts(context, parts, seen, (part, next) => {
    cloudCopy.noteRecords(part.changes, next, known);
    moveTo(context, next, known);
    known = next;
  });
  if (version === undefined) {
    const isUnseen = isRecord(error) && error.message === 'sync_version_unseen';
    if (isUnseen && !isLast) return 'unseen';
    console.error('[Sync] Push RPC error:', error);
    return report(context, notify, error);
  }

  const failure = await context.checkAccount();
  if (failure) return fail(failure);
  const arrived = findArrivedKeys(context, keys, values);
  context.forgetKeys(arrived);
  noteSent(storage, arrived);
  moveTo(context, version, known, arrived);
  cloudCopy.noteTexts(keys, texts, version, known);
  await context.rememberShared(texts);
  context.noteLastSync();
  const before = context.lastTexts;
  context.lastTexts = readSyncedRawValues(storage);
  await showTransferred(context, 'push', before, notify);
  return { success: true } as const;
}

/** The cloud took the changes because all else is here, so its new version needs no download. */
function moveTo(
  { host: { storage, userId }, dirtyKeysRef }: SyncContext,
  version: string,
  seen: string,
  arrived: readonly SyncedStorageKey[] = [],
) {
  const manifest = readDeltaManifest(storage, userId);
  if (manifest?.updatedAt === seen) {
    // Other windows may have closed before they could send theirs.
    const others = manifest.pendingKeys.filter((key) => !arrived.includes(key));
    const pendingKeys = [...new Set([...others, ...dirtyKeysRef.current])];
    storeDeltaManifest(storage, { ...manifest, updatedAt: version, pendingKeys });
  }
  storage.setItem('nefo-sync-remote-updated-at', version);
}

/** Mends stored texts that the cloud would refuse, or this device would send them again each time. */
function mendTexts({ host, writeSyncedValue }: SyncContext, keys: readonly SyncedStorageKey[]) {
  for (const key of keys) {
    const text = host.storage.getItem(key);
    const sendable = text && toSendable(text);
    if (sendable !== text) writeSyncedValue(key, sendable);
  }
}

/** Returns the keys that need not be sent again, since they have not changed during the upload. */
function findArrivedKeys(
  { host: { storage } }: SyncContext,
  keys: readonly SyncedStorageKey[],
  sent: SentTexts,
) {
  const [sentTimes, times] = [sent[META_KEY] ?? null, storage.getItem(META_KEY)].map((text) =>
    Object(parseStoredJson(META_KEY, text)),
  );
  return keys.filter((key) => storage.getItem(key) === sent[key] && sentTimes[key] === times[key]);
}

/** Tells the user why the changes could not be sent. Their keys stay marked, so that the next sync sends them. */
function report(
  { host, coordinator: { signal } }: SyncContext,
  notify: SyncNotice,
  error: unknown,
): SyncOperationResult {
  if (signal.aborted)
    return fail(signal.reason?.name === 'TimeoutError' ? 'turn_ended' : 'account_changed');
  const { message, details, code } = Object(error);
  const reason = String(message || details || code || 'unknown_error');
  const isFull = isLackOfRoom(error);
  if (notify) host.showToast({ kind: 'error', direction: 'push', reason, isFull });
  return fail('upload_error');
}

const fail = (reason: SyncFailure) => ({ success: false, reason }) as const;
