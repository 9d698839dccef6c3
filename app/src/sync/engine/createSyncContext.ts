import type { Session } from '@supabase/supabase-js';
import { readEgressCooldown, rememberEgressCooldown } from '../../storage/egressCooldown';
import { SYNCED_STORAGE_KEYS } from '../../storage/syncKeys';
import { inTime } from '../../utils/inTime';
import { letPageWork } from '../../utils/letPageWork';
import { createCloudCopy } from '../known/cloudCopy';
import {
  readDeltaManifest,
  readSyncedRawValues,
  readSyncSnapshot,
  type SyncedTexts,
  storeDeltaManifest,
} from '../known/readSynced';
import { sha256Hex } from '../known/syncHashes';
import type { SyncDirection, SyncFailure, SyncHost, SyncStatusAction } from '../known/syncTypes';
import type { SyncCheckpointStore } from '../receive/createSyncCheckpointStore';
import { createSyncDownloader } from '../receive/createSyncDownloader';
import { createChangeNotes } from './createChangeNotes';
import { createSyncCoordinator } from './createSyncCoordinator';
import { isRetryableSyncError } from './isRetryableSyncError';
import { runWithAbort } from './runWithAbort';
import { isForeign } from './syncDecision';

const REQUEST_MS = 20_000;
/** One large picture cannot be cut into parts, and a slow line takes longer to send it. */
const UPLOAD_MS = 40_000;
const ATTEMPTS = 3;
/** A shorter sign of activity would only flicker. */
const INDICATOR_MS = 800;

/** All that the operations of one window's engine share. */
export function createSyncContext(givenHost: SyncHost) {
  let isDecisionPending = false;
  let beganAt = 0;
  let stopEndTimer = () => {};

  const host: SyncHost = {
    ...givenHost,
    dispatch(action: SyncStatusAction) {
      if (action.type === 'SET_PENDING_DECISION') isDecisionPending = action.pending;
      givenHost.dispatch(action);
    },
  };
  const { userId, storage, now, dispatch } = host;
  const startTimer = host.startTimer ?? startPageTimer;
  const hashText = (text: string) => sha256Hex(text, host.crypto);
  const scheduleRef: { current: (() => void) | undefined } = { current: undefined };
  const sessionRef: { current: Session | null } = { current: null };
  const changes = createChangeNotes(() => scheduleRef.current?.());

  const answersRef = { current: 0 };
  const cloudCopy = createCloudCopy();

  const checkpoints = host.checkpoints ?? createMapStore();
  const coordinator = createSyncCoordinator({
    userId,
    readSnapshot: () => readSyncSnapshot(storage),
    isActive: host.isSyncEnabled,
    mayReuse: () =>
      storage.getItem('nefo-sync-owner') === userId &&
      storage.getItem('nefo-sync-paused') !== 'true' &&
      storage.getItem('nefo-import-overwrite-cloud') !== 'true' &&
      storage.getItem('nefo-sync-local-cleared-at') === null,
    onAcknowledged(snapshot) {
      if (readSyncSnapshot(storage) !== snapshot) return;
      changes.forgetChanges();
      dispatch({ type: 'SET_LAST_SYNC', value: storage.getItem('nefo-last-sync') });
      const manifest = readDeltaManifest(storage, userId);
      const version = storage.getItem('nefo-sync-remote-updated-at');
      if (manifest?.updatedAt === version && !manifest?.pendingKeys.length) {
        cloudCopy.noteTexts(SYNCED_STORAGE_KEYS, readSyncedRawValues(storage), version);
      }
      if (manifest?.pendingKeys.length) {
        storeDeltaManifest(storage, { ...manifest, pendingKeys: [] });
      }
    },
    storage,
    locks: host.locks,
    crypto: host.crypto,
    now,
    sharedStore: host.checkpoints,
  });

  return {
    host,
    coordinator,
    downloader: createSyncDownloader({ store: checkpoints, hashText }),
    /** Keeps unfinished downloads in a database, which has more room than page storage. */
    checkpoints,
    hashText,
    startTimer,
    ...changes,
    /** Brings the automatic sync, while it runs, to the changes that were just noted. */
    scheduleRef,
    isSyncingRef: { current: false },
    /** When this window last asked for everything that is new. */
    lastSyncRef: { current: 0 },
    /** How many requests the cloud has answered. */
    answersRef,
    /** What was stored after the last transfer: against it, the next upload counts its changes. */
    lastTexts: readSyncedRawValues(storage),
    cloudCopy,
    isDecisionPending: () => isDecisionPending,
    /** Offline, while the user has to decide, and between an import and the next start, nothing moves. */
    mayTransfer(ignorePendingDecision: boolean) {
      if (!userId || !host.isOnline() || !host.isSyncEnabled()) return false;
      const isPaused = isDecisionPending || storage.getItem('nefo-sync-paused') === 'true';
      return ignorePendingDecision || !isPaused;
    },

    /** The last known session, for a page that closes and has no time to ask for it. */
    sessionRef,
    getSyncSession,

    /** If the cloud has all these texts, tells other windows that they need not sync for a while. */
    async rememberShared(texts: SyncedTexts) {
      await letPageWork();
      if (cloudCopy.hasAll(texts)) await coordinator.remember(JSON.stringify(texts));
    },

    /** Returns why the operation has to end, such as that the data of this device is of another account. */
    async checkAccount(): Promise<SyncFailure | undefined> {
      const session = await getSyncSession();
      if (typeof session === 'string') return session;
      return isForeign(host) ? 'account_changed' : undefined;
    },

    /** Never throws: failures are returned as `error`. */
    async sendSyncRequest(
      procedure: string,
      values: Record<string, unknown>,
    ): Promise<{ data: unknown; error: unknown }> {
      const scope = `sync:${userId}`;
      const cooldown = readEgressCooldown(scope, storage, now());
      if (cooldown) return { data: null, error: cooldown };
      const session = await getSyncSession();
      if (typeof session === 'string') {
        return { data: null, error: new Error(session) };
      }
      try {
        const { data, error, status } = await inTime(
          async (signal) =>
            await host.supabase
              .rpc(procedure, values)
              // The client would take the session of whoever is signed in by then.
              .setHeader('Authorization', `Bearer ${session.access_token}`)
              .abortSignal(signal),
          'p_patch' in values ? UPLOAD_MS : REQUEST_MS,
          coordinator.signal,
        );
        if (!error) {
          answersRef.current++;
          return { data, error: null };
        }
        const refusal = Object.assign(error, { status });
        rememberEgressCooldown(scope, refusal, storage, now());
        return { data: null, error: refusal };
      } catch (error) {
        const isLate = (error as Error | null)?.name === 'TimeoutError';
        return { data: null, error: isLate ? new Error('Request timed out') : error };
      }
    },

    async withSyncRetry<Answer extends { error: unknown }>(
      call: () => Promise<Answer>,
      { maxAttempts = ATTEMPTS }: { label: string; maxAttempts?: number },
    ): Promise<Answer> {
      for (let attempt = 1; ; attempt++) {
        const isLast = attempt === maxAttempts;
        try {
          const answer = await call();
          if (isLast || !isRetryableSyncError(answer.error)) return answer;
        } catch (error) {
          if (isLast || !isRetryableSyncError(error)) throw error;
        }
        const pause = Math.min(300 * 2 ** (attempt - 1) + Math.floor(Math.random() * 120), 2000);
        await runWithAbort(
          () => new Promise<void>((resolve) => startTimer(resolve, pause)),
          coordinator.signal,
        );
      }
    },

    /** Stores a value from the cloud, which does not count as a change of the user's. */
    writeSyncedValue(key: string, text: string | null) {
      if (text === null) storage.removeItem(key);
      else storage.setItem(key, text);
    },

    /** Tells the user that this device is in step with the cloud. */
    noteLastSync() {
      // In some languages, a browser takes its own text of the 5th of January for the 1st of May.
      const value = new Date(now()).toISOString();
      storage.setItem('nefo-last-sync', value);
      dispatch({ type: 'SET_LAST_SYNC', value });
    },

    beginSyncIndicator(direction: SyncDirection) {
      stopEndTimer();
      beganAt = now();
      dispatch({ type: 'BEGIN_SYNC', direction });
    },

    endSyncIndicator() {
      const end = () => dispatch({ type: 'END_SYNC' });
      const rest = (host.indicatorMs ?? INDICATOR_MS) - (now() - beganAt);
      if (rest > 0) stopEndTimer = startTimer(end, rest);
      else end();
    },
  };

  /** Returns the session if it is still this user's, or else why the operation has to end. */
  async function getSyncSession(): Promise<Session | SyncFailure> {
    try {
      const { data, error } = await inTime(
        () => host.supabase.auth.getSession(),
        REQUEST_MS,
        coordinator.signal,
      );
      if (error) return 'session_error';
      sessionRef.current = data.session;
      const isOurs = data.session?.user.id === userId && host.isSyncEnabled();
      return isOurs && data.session ? data.session : 'account_changed';
    } catch {
      return 'session_error';
    }
  }
}

function startPageTimer(act: () => void, milliseconds: number) {
  const timer = setTimeout(act, milliseconds);
  return () => clearTimeout(timer);
}

/** Where the browser gives no database, a download that was cut begins anew with the next page. */
function createMapStore(): SyncCheckpointStore {
  const values = new Map<string, unknown>();
  return {
    get: async (key) => values.get(key),
    set: async (key, value) => values.set(key, value),
    delete: async (key) => values.delete(key),
  };
}
