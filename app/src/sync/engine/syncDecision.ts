import { parseOr } from '../../storage/storedText';
import { SYNCED_STORAGE_KEYS } from '../../storage/syncKeys';
import { isRecord } from '../../utils/isRecord';
import { getStableMetaSignature } from '../known/buildSyncPatch';
import type { SyncContext, SyncHost } from '../known/syncTypes';
import { SENT_KEY } from '../known/unsentChanges';

/** Stored once this device's data and the account's are joined, so that the user is not asked again. */
type SyncDecisionState = { localMetaSig: string; remoteMetaSig: string; decidedAt: number };

export function readDecision({ storage, userId }: SyncHost): SyncDecisionState | null {
  const state = parseOr<unknown>(storage.getItem(getKey(userId)), null);
  return isRecord(state) && state.decidedAt ? (state as SyncDecisionState) : null;
}

/** Whether it is clear whose data this is, in whichever window the user was asked. */
export const isDecided = (host: SyncHost) =>
  host.storage.getItem('nefo-sync-owner') === host.userId && readDecision(host) !== null;

/** Whether the data on this device belongs to another account. */
export function isForeign({ storage, userId }: Pick<SyncHost, 'storage' | 'userId'>): boolean {
  const owner = storage.getItem('nefo-sync-owner');
  return owner !== null && owner !== userId;
}

/** From now on this user's data is at home here. The cloud's times may not have been asked for. */
export function rememberDecision(host: SyncHost, remoteMeta?: unknown) {
  const { storage, userId, now, dispatch } = host;
  const known = readDecision(host);
  const state: SyncDecisionState = {
    localMetaSig: getStableMetaSignature(parseOr(storage.getItem('nefo-sync-meta'), null)),
    remoteMetaSig: remoteMeta ? getStableMetaSignature(remoteMeta) : (known?.remoteMetaSig ?? ''),
    decidedAt: known?.decidedAt ?? now(),
  };
  storage.setItem('nefo-sync-owner', userId);
  storage.setItem(getKey(userId), JSON.stringify(state));
  dispatch({ type: 'SET_PENDING_DECISION', pending: false, reason: null });
}

const getKey = (userId: string) => `nefo-sync-state:${userId}`;

/** Takes the account's data off this device. Until the next pull, nothing is sent from here. */
export function dropSyncedValues({
  host,
  writeSyncedValue,
  forgetChanges,
}: Pick<SyncContext, 'host' | 'writeSyncedValue' | 'forgetChanges'>) {
  for (const key of [...SYNCED_STORAGE_KEYS, ...NOTES]) writeSyncedValue(key, null);
  forgetChanges();
  host.storage.setItem('nefo-sync-local-cleared-at', String(host.now()));
  host.dispatch({ type: 'SET_LAST_SYNC', value: null });
}

/** Notes on the cloud's copy, which are wrong once the data of this device is gone. */
const NOTES = [
  'nefo-last-sync',
  'nefo-sync-remote-updated-at',
  'nefo-sync-delta-manifest',
  'nefo-sync-owner',
  SENT_KEY,
];
