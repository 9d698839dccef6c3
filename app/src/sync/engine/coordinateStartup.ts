import { runWithAbort } from '../transfer/runWithAbort';
import { getStableMetaSignature } from './buildSyncPatch';
import { takeOverDevice } from './clearLocalSyncData';
import { fetchRemoteSyncData } from './fetchRemoteSyncData';
import { getLocalSyncSnapshot, shouldPromptForNewLocalData } from './getLocalSyncSnapshot';
import { pull } from './pull';
import { push } from './push';
import { pushLocalToCloudForUser } from './pushLocalToCloudForUser';
import { buildLocalDataSnapshot, readSyncSnapshot } from './readSynced';
import type { RemoteSyncData, StartupAnswer, StartupContext, SyncContext } from './syncEngine';
import { syncNow } from './syncNow';

const ATTEMPTS = 10;
const PAUSE_MS = 200;

/**
 * Lets `evaluate` decide in one turn of this window, over and over while something changes under it.
 * An answer with `retry` asks for another turn.
 */
export async function coordinateStartup(
  context: SyncContext,
  evaluate: (startup: StartupContext) => Promise<StartupAnswer>,
): Promise<StartupAnswer> {
  const { coordinator, startTimer } = context;
  let signal: AbortSignal | undefined;
  // A long first download goes on in the next turn, from the page at which this one ran out of time.
  const isOutOfTime = () => signal?.reason?.name === 'TimeoutError';
  try {
    const answer = await coordinator.run<StartupAnswer>({ reason: 'startup' }, async () => {
      signal = coordinator.signal;
      const startup = createStartupContext(context);
      for (let attempt = 1; ; attempt++) {
        const answer = await evaluate(startup);
        if (!answer || !('retry' in answer) || attempt === ATTEMPTS) return answer;
        const pause = () => new Promise<void>((resolve) => startTimer(resolve, PAUSE_MS));
        await runWithAbort(pause, signal);
      }
    });
    return isOutOfTime() && !(answer && 'success' in answer && answer.success) ? RETRY : answer;
  } catch (error) {
    if (isOutOfTime()) return RETRY;
    if (signal?.aborted) return { success: false, reason: 'account_changed' };
    throw error;
  }
}

const RETRY = { retry: true } as const;

/** The turn is taken already, so these operations ask for none. */
function createStartupContext(context: SyncContext): StartupContext {
  const { host, getSyncSession, markForUpload } = context;
  let downloaded: RemoteSyncData | undefined;
  return {
    ...{ host, getSyncSession, markForUpload },
    takeOverDevice: () => takeOverDevice(context),
    dispatch: host.dispatch,
    getStableMetaSignature,
    getLocalSyncSnapshot: () => getLocalSyncSnapshot(context),
    buildLocalDataSnapshot: () => buildLocalDataSnapshot(host.storage),
    shouldPromptForNewLocalData: (...metas) => shouldPromptForNewLocalData(context, ...metas),
    pull: (options) => pull(context, options),
    push: (options) => push(context, options),
    syncNow: (options) => syncNow(context, options),
    pushLocalToCloudForUser: (userId) => pushLocalToCloudForUser(context, userId),

    /** What was downloaded once is good for all attempts. */
    async fetchRemoteSyncData(userId, options) {
      if (downloaded?.initialDelta?.userId === userId) {
        const snapshot = readSyncSnapshot(host.storage);
        const initialDelta = { ...downloaded.initialDelta, snapshot };
        return { ...downloaded, initialDelta, retry: options?.isCurrent?.() === false };
      }
      const remote = await fetchRemoteSyncData(context, userId, { ...options, inTurn: true });
      if (remote.initialDelta) downloaded = remote;
      return remote;
    },
  };
}
