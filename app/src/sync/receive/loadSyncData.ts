import type { SyncContext } from '../known/syncTypes';
import type { SyncPullRequest } from '../known/wireRecords';
import type { SyncedValues } from '../merge/buildMergePlan';
import { isTransferLost } from './createSyncDownloader';

/** Downloads for as long as the answer is wanted here. Answers every failure, and throws none. */
export async function loadSyncData(
  { host, downloader, ...context }: SyncContext,
  request: SyncPullRequest,
  knownData?: SyncedValues,
) {
  const readClearing = () => host.storage.getItem('nefo-sync-local-cleared-at');
  const clearing = readClearing();
  const load = () =>
    downloader.load(host.userId, request, {
      rpc: (page) => context.sendSyncRequest('pull_sync_page', page),
      checkSync: (version) => context.sendSyncRequest('check_sync', version),
      isCurrent: async () =>
        typeof (await context.getSyncSession()) !== 'string' && readClearing() === clearing,
      knownData,
    });
  const answer = await context.withSyncRetry(
    async () => {
      const answer = await load();
      // The cloud keeps a long download for a while only.
      return isTransferLost(answer.error) ? load() : answer;
    },
    { label: 'pull_sync_delta' },
  );
  return isMissing(answer.error) ? { data: { exists: false }, error: null } : answer;
}

/** Whether the backend says so that the account has no data. */
export const isMissing = (error: unknown) => Object(error).code === 'PGRST116';
