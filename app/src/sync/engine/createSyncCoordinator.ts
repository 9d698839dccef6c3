import { type QuietStorage, quietStorage } from '../../storage/quietStorage';
import { parseOr } from '../../storage/storedText';
import { isRecord } from '../../utils/isRecord';
import { sha256Hex } from '../known/syncHashes';
import {
  createSyncCheckpointStore,
  type SyncCheckpointStore,
} from '../receive/createSyncCheckpointStore';

/** For so long, windows rely on what another one has learned from the cloud. */
const REUSE_MS = 120_000;

const STOPPED = { success: false, reason: 'account_changed' } as const;
const COALESCED = { success: true, hasChanges: false, coalesced: true } as const;
const RETRY = { retry: true } as const;
const KNOWN_TO_EXIST = { remoteData: {}, remoteMeta: {} } as const;

type CoordinatorOptions = {
  userId: string | null | undefined;
  /** All synced texts as they are stored now. */
  readSnapshot: () => string;
  /** Whether this user is still signed in, with sync switched on. */
  isActive: () => boolean;
  /** Whether a window may rely on what others have noted. */
  mayReuse?: () => boolean;
  /** Called when another window has just synced this same snapshot. */
  onAcknowledged?: (snapshot: string) => void;
  turnTimeoutMs?: number;
  storage?: Pick<QuietStorage, 'getItem' | 'setItem'>;
  locks?: Pick<LockManager, 'request'>;
  crypto?: Crypto;
  now?: () => number;
  sharedStore?: Pick<SyncCheckpointStore, 'get' | 'set'>;
};

type TurnOptions = {
  /** If true, this sync is left out only if another one ended while it waited for its turn. */
  force?: boolean;
  reuse?: boolean;
};

/** Lets the windows of a user sync one after the other, and leaves out what another one has just done. */
export function createSyncCoordinator({
  userId,
  readSnapshot,
  isActive,
  mayReuse = () => true,
  onAcknowledged = () => {},
  turnTimeoutMs = 45_000,
  storage = quietStorage,
  // Pages without a secure origin have neither locks nor a digest.
  locks = globalThis.navigator?.locks,
  crypto = globalThis.crypto,
  now = () => Date.now(),
  sharedStore = globalThis.indexedDB && createSyncCheckpointStore(),
}: CoordinatorOptions) {
  const supported = Boolean(userId && locks && crypto?.subtle);
  let isStopped = false;
  let stopping = new AbortController();
  let turn: AbortController | undefined;

  const isLive = () => !isStopped && isActive();
  const isFresh = (time: unknown) => {
    const age = now() - Number(time ?? Number.NaN);
    return age >= 0 && age < REUSE_MS;
  };

  return {
    supported,

    get signal() {
      return (turn ?? stopping).signal;
    },

    activate() {
      isStopped = false;
      if (stopping.signal.aborted) stopping = new AbortController();
    },

    stop() {
      isStopped = true;
      stopping.abort();
      turn?.abort();
    },

    async run<Answer>({ force = false, reuse = true }: TurnOptions, act: () => Promise<Answer>) {
      const mayCoalesce = supported && reuse;
      const known = force && mayCoalesce ? (await readRecord()).revision : undefined;
      return takeTurn(async () => {
        if (!mayCoalesce) return act();
        const { hash, completedAt, revision } = await readRecord();
        if (!isLive()) return STOPPED;
        const isNew = !force || (revision && revision !== known);
        if (!isNew || !isFresh(completedAt)) return act();
        const snapshot = readSnapshot();
        const isSame = (await sha256Hex(snapshot, crypto)) === hash;
        if (!isLive()) return STOPPED;
        // The data may have changed while it was hashed.
        if (!isSame || readSnapshot() !== snapshot || !mayReuse()) return act();
        onAcknowledged(snapshot);
        return COALESCED;
      });
    },

    /** Notes that this snapshot is in step with the cloud, unless the stored data has changed since. */
    async remember(snapshot: string | null | undefined) {
      if (!supported || !snapshot || !isLive() || !mayReuse()) return;
      const hash = await sha256Hex(snapshot, crypto);
      if (!isLive() || !mayReuse() || readSnapshot() !== snapshot) return;
      await writeRecord('', { hash, completedAt: now(), revision: crypto.randomUUID() });
    },

    /** Asks for the cloud's copy. With `useCache`, a recent note that there is one counts as the answer. */
    lookupExists<Answer extends object>(
      fetch: () => Promise<Answer>,
      useCache = true,
      isCurrent: () => boolean | Promise<boolean> = () => true,
      inTurn = false,
    ) {
      const look = async () => {
        if (!(await isCurrent())) return RETRY;
        const { exists, checkedAt } = supported ? await readRecord(':exists') : {};
        if (!(await isCurrent())) return RETRY;
        if (useCache && exists && isFresh(checkedAt) && mayReuse()) return KNOWN_TO_EXIST;
        const answer = await fetch();
        if (supported && isLive() && 'remoteData' in answer && answer.remoteData) {
          await writeRecord(':exists', { exists: true, checkedAt: now() });
        }
        return answer;
      };
      return inTurn ? look() : takeTurn(look);
    },
  };

  async function takeTurn<Answer>(act: () => Promise<Answer>) {
    if (!isLive()) return STOPPED;
    if (!supported) return act();
    const { signal } = stopping;
    try {
      return await locks.request(`tavrin-sync:${userId}`, { signal }, async () => {
        if (!isLive()) return STOPPED;
        const controller = new AbortController();
        turn = controller;
        const end = () => controller.abort(new DOMException('Turn took too long', 'TimeoutError'));
        const timer = setTimeout(end, turnTimeoutMs);
        try {
          return await act();
        } finally {
          clearTimeout(timer);
          turn = undefined;
        }
      });
    } catch (error) {
      // A turn that took too long ends in the same kind of error, but that one is to be tried again.
      if (signal.aborted && (error as Error | null)?.name === 'AbortError') return STOPPED;
      throw error;
    }
  }

  /**
   * Reads both copies of a note and takes the later one, since page storage reaches other windows with a
   * delay, and a database may fail.
   */
  async function readRecord(suffix = ''): Promise<Record<string, unknown>> {
    const local = parseOr<unknown>(storage.getItem(`nefo-sync-coordinator:${userId}${suffix}`), {});
    const shared = await sharedStore?.get(`coordination:${userId}${suffix}`).catch(() => null);
    const [ours, theirs] = [local, shared].map((record) => (isRecord(record) ? record : undefined));
    return (theirs && getTime(ours) <= getTime(theirs) ? theirs : ours) ?? {};
  }

  /** Stores a note for the other windows. If that fails, the next one asks the cloud itself. */
  async function writeRecord(suffix: string, record: Record<string, unknown>) {
    await sharedStore?.set(`coordination:${userId}${suffix}`, record).catch(() => {});
    try {
      const key = `nefo-sync-coordinator:${userId}${suffix}`;
      if (isLive()) storage.setItem(key, JSON.stringify(record));
    } catch {}
  }
}

const getTime = (record: Record<string, unknown> = {}) =>
  Number(record.completedAt ?? record.checkedAt) || 0;
