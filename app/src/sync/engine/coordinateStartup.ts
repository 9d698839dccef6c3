import { readSyncSnapshot } from '../known/readSynced';
import type {
  RemoteDataOptions,
  RemoteSyncData,
  StartupAnswer,
  SyncContext,
} from '../known/syncTypes';
import { fetchRemoteSyncData } from '../receive/fetchRemoteSyncData';
import { runWithAbort } from './runWithAbort';

const ATTEMPTS = 10;
const PAUSE_MS = 200;

/**
 * Lets `evaluate` decide in one turn of this window, over and over while something changes under it.
 * An answer with `retry` asks for another turn.
 */
export async function coordinateStartup(
  context: SyncContext,
  evaluate: (startup: Startup) => Promise<StartupAnswer>,
): Promise<StartupAnswer> {
  const { coordinator, startTimer } = context;
  let signal: AbortSignal | undefined;
  // A long first download goes on in the next turn, from the page at which this one ran out of time.
  const isOutOfTime = () => signal?.reason?.name === 'TimeoutError';
  try {
    const answer = await coordinator.run<StartupAnswer>({}, async () => {
      signal = coordinator.signal;
      const startup = createStartup(context);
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

export type Startup = ReturnType<typeof createStartup>;

function createStartup(context: SyncContext) {
  const { storage, userId } = context.host;
  let downloaded: RemoteSyncData | undefined;
  return {
    context,
    /** Downloads the cloud's data only once, however often `evaluate` is called. */
    async fetchRemote(options: RemoteDataOptions): Promise<RemoteSyncData> {
      if (downloaded?.initialDelta) {
        const initialDelta = { ...downloaded.initialDelta, snapshot: readSyncSnapshot(storage) };
        return { ...downloaded, initialDelta, retry: options.isCurrent?.() === false };
      }
      const remote = await fetchRemoteSyncData(context, userId, { ...options, inTurn: true });
      if (remote.initialDelta) downloaded = remote;
      return remote;
    },
  };
}
