import { isLongList, isMadeByUser } from '../../storage/isMadeByUser';
import { SYNCED_STORAGE_KEYS } from '../../storage/syncKeys';
import { withTimes } from '../../storage/userChanges';
import { getStableMetaSignature, parseStoredJson } from '../known/buildSyncPatch';
import { buildLocalDataSnapshot } from '../known/readSynced';
import type {
  PullOptions,
  PushOptions,
  RemoteDataOptions,
  SyncDecision,
  SyncHost,
  SyncNowOptions,
  SyncOperationResult,
} from '../known/syncTypes';
import { listUnsentKeys, noteOutcome } from '../known/unsentChanges';
import { fetchRemoteSyncData } from '../receive/fetchRemoteSyncData';
import { pull } from '../receive/pull';
import { push } from '../send/push';
import { clearLocalSyncData } from './clearLocalSyncData';
import { coordinateStartup } from './coordinateStartup';
import { createAutomaticSync } from './createAutomaticSync';
import { createSyncContext } from './createSyncContext';
import { getLocalSyncSnapshot, shouldPromptForNewLocalData } from './getLocalSyncSnapshot';
import { pushLocalToCloudForUser } from './pushLocalToCloudForUser';
import { resolveSyncDecision } from './resolveSyncDecision';
import { syncNow } from './syncNow';

const META_KEY = 'nefo-sync-meta';

/** A long download may go on for this many turns, in which a working network brings all of it. */
const MAX_TURNS = 5;

export type SyncEngine = ReturnType<typeof createSyncEngine>;

/** Keeps one user's data in step with the cloud, for one window. */
export function createSyncEngine(host: SyncHost) {
  const context = createSyncContext(host);
  const { coordinator, sessionRef } = context;
  let stopListening: (() => void) | undefined;

  return {
    context,
    /** What the window does by itself, and hears from the page. */
    automatic: createAutomaticSync(context, (act) => takeTurn({}, act)),

    start() {
      coordinator.activate();
      stampOldValues(host);
      const { data } = host.supabase.auth.onAuthStateChange((_event, session) => {
        sessionRef.current = session;
      });
      stopListening = () => data.subscription.unsubscribe();
    },

    stop() {
      stopListening?.();
      stopListening = undefined;
      coordinator.stop();
    },

    push: (options: PushOptions | boolean = {}) =>
      takeTurn({ force: isForced(options) }, () => push(context, options)),
    pull: (options: PullOptions | boolean = {}) =>
      takeTurn({ force: isForced(options) }, () => pull(context, options)),
    /** Sends all changes that are left, and returns whether the account has them all. */
    async sendUnsent() {
      const { storage } = host;
      if (!listUnsentKeys(storage).length) return true;
      // After a reload this window does not know yet what is left to send.
      context.markForUpload(listUnsentKeys(storage));
      await takeTurn({}, () => push(context));
      return !listUnsentKeys(storage).length;
    },
    syncNow(options: SyncNowOptions | boolean = {}) {
      const { force, startup } = Object(options);
      return takeTurn({ force: force && !startup }, () => syncNow(context, options));
    },
    async coordinateStartup(evaluate: Parameters<typeof coordinateStartup>[1]) {
      try {
        const answer = await coordinateStartup(context, evaluate);
        noteOutcome(host, answer);
        return answer;
      } catch (error) {
        noteOutcome(host, { success: false, reason: 'download_error' });
        throw error;
      }
    },
    pushLocalToCloudForUser: (userId: string) =>
      takeTurn(ALONE, () => pushLocalToCloudForUser(context, userId)),
    resolveSyncDecision: (choice: SyncDecision) =>
      takeTurn(ALONE, () => resolveSyncDecision(context, choice)),
    clearLocalSyncData: () => clearLocalSyncData(context),

    // No screen calls the following, but they are agreed with others, as are the names in `interfaces.ts`.
    fetchRemoteSyncData: (userId: string, options?: RemoteDataOptions) =>
      fetchRemoteSyncData(context, userId, options),
    buildLocalDataSnapshot: () => buildLocalDataSnapshot(host.storage),
    getLocalSyncSnapshot: () => getLocalSyncSnapshot(context),
    shouldPromptForNewLocalData: (localMeta: unknown, remoteMeta: unknown) =>
      shouldPromptForNewLocalData(context, localMeta, remoteMeta),
    getStableMetaSignature,
  };

  async function takeTurn(
    options: { force?: boolean; reuse?: boolean },
    act: () => Promise<SyncOperationResult>,
  ): Promise<SyncOperationResult> {
    for (let turn = 1; ; turn++) {
      let signal: AbortSignal | undefined;
      const answers = context.answersRef.current;
      const result = await coordinator.run(options, () => {
        signal = coordinator.signal;
        return act();
      });
      const isCut = signal?.aborted && stopListening;
      const hasProgress = context.answersRef.current > answers;
      if (isCut && hasProgress && !result?.success && turn < MAX_TURNS) continue;
      noteOutcome(host, result);
      return result;
    }
  }
}

/** For operations that always run, even if another window has just synchronised. */
const ALONE = { force: true, reuse: false };

const isForced = (options: { force?: boolean } | boolean) =>
  typeof options === 'boolean' ? options : options.force;

/** Dates data from before changes were dated as changed now. Default values get no date. */
function stampOldValues({ storage, now }: SyncHost) {
  const read = (key: string) => parseStoredJson(key, storage.getItem(key));
  const times = Object(read(META_KEY));
  const isMade = (key: string) =>
    isLongList(key, storage.getItem(key)) || isMadeByUser(key, read(key));
  const unstamped = SYNCED_STORAGE_KEYS.filter(
    (key) => key !== META_KEY && !Object.hasOwn(times, key) && isMade(key),
  );
  if (!unstamped.length) return;
  try {
    storage.setItem(META_KEY, withTimes(storage.getItem(META_KEY), unstamped, now()));
  } catch {
    // Without room for these dates, a merge still has those of the single records.
  }
}
