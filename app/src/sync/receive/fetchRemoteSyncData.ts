/*
 * Asks through the coordinator either whether the account has data or for all of it, and answers
 * both in the same shape. A whole download also carries `initialDelta`, which `downloadNews` can
 * use instead of loading again.
 */
import { isRecord } from '../../utils/isRecord';
import { EVERYTHING } from '../known/pullRequest';
import { readSyncSnapshot } from '../known/readSynced';
import type { RemoteDataOptions, RemoteSyncData, SyncContext } from '../known/syncTypes';
import { applyDeltaHashes } from './applyDeltaHashes';
import { isMissing, loadSyncData } from './loadSyncData';

const NOTHING: RemoteSyncData = { remoteData: null, remoteMeta: {} };

/** The cloud's data, or only whether there is any. Throws whatever keeps it from knowing. */
export async function fetchRemoteSyncData(
  context: SyncContext,
  userId: string,
  { existenceOnly = false, isCurrent, inTurn }: RemoteDataOptions = {},
): Promise<RemoteSyncData> {
  if (!userId) return NOTHING;
  const look = () => (existenceOnly ? findDocument(context, userId) : download(context, userId));
  try {
    const answer = await context.coordinator.lookupExists(look, existenceOnly, isCurrent, inTurn);
    // Taken for an answer, this would look like an account without data.
    if ('success' in answer) throw new Error('account_changed');
    // Without `isCurrent` the comparison is with undefined, so the answer counts as current. Only
    // an explicit false adds `retry`.
    return 'retry' in answer || isCurrent?.() !== false ? answer : { ...answer, retry: true };
  } catch (error) {
    console.error('[Sync] fetchRemoteSyncData failed:', error);
    throw error;
  }
}

async function findDocument(context: SyncContext, userId: string): Promise<RemoteSyncData> {
  const { data, error } = await context.withSyncRetry(
    () => context.sendSyncRequest('get_sync_info', {}),
    { label: 'get_sync_info' },
  );
  if (error && !isMissing(error)) throw error;
  if (!isRecord(data) || data.exists !== true) return NOTHING;
  if (data.user_id !== userId) throw new Error('invalid_sync_owner');
  // Empty but not null: this says that data exists, without downloading it.
  return { remoteData: {}, remoteMeta: {} };
}

async function download(context: SyncContext, userId: string): Promise<RemoteSyncData> {
  // Read before the download, so that a local change made meanwhile no longer matches and
  // `downloadNews` asks anew.
  const snapshot = readSyncSnapshot(context.host.storage);
  const { data, error } = await loadSyncData(context, EVERYTHING);
  if (error) throw error;
  if (data?.exists === false) {
    // With nothing to merge, the finished download is forgotten here. One with data stays stored
    // until it is acknowledged elsewhere.
    await context.downloader.acknowledge(userId, data._checkpoint);
    return NOTHING;
  }
  // The hashes are only checked here, as `downloadNews` works them out again from `data`.
  if (!data?.exists || !data.full || !data.data || !data.updated_at || !applyDeltaHashes(data)) {
    throw new Error('invalid_sync_answer');
  }
  const meta = data.data['nefo-sync-meta'];
  return {
    remoteData: data.data,
    remoteMeta: isRecord(meta) ? meta : {},
    initialDelta: { userId, snapshot, data },
  };
}
