import { findKeysMergedAs, type SyncedStorageKey } from '../../storage/syncKeys';
import { isRecord } from '../../utils/isRecord';
import { parseStoredJson } from '../known/buildSyncPatch';
import type { SyncContext, SyncOperationResult } from '../known/syncTypes';
import { pull } from '../receive/pull';
import { push } from '../send/push';
import { readDecision } from './syncDecision';

/** Tabs decide what other windows and devices show, so they travel at once. */
const TAB_LIST_KEYS = findKeysMergedAs('tabs');
const SOON_MS = 1000;
const LATER_MS = 30_000;
const VISIBLE_PAUSE_MS = 120_000;

type Turn = (act: () => Promise<SyncOperationResult>) => Promise<SyncOperationResult>;

/** Syncs by itself: some time after a change, and when the user comes, goes or is online again. */
export function createAutomaticSync(context: SyncContext, takeTurn: Turn) {
  const { host, localDirtyRef, dirtyKeysRef, scheduleRef, startTimer } = context;
  const { storage, userId, now } = host;
  let isRunning = false;
  let isHidden = false;
  let isReturning = false;
  let returnedAt = 0;
  let hasFailed = false;
  let stopWaiting = () => {};
  let stopRetrying = () => {};

  return {
    start() {
      isRunning = true;
      scheduleRef.current = schedule;
      if (localDirtyRef.current) schedule();
    },

    stop() {
      isRunning = false;
      scheduleRef.current = undefined;
      stopWaiting();
      stopRetrying();
    },

    async hide() {
      isHidden = true;
      isReturning = false;
      if (!isRunning || !localDirtyRef.current) return;
      stopWaiting();
      await run(() => push(context));
    },

    async show() {
      isHidden = false;
      isReturning = true;
      if (localDirtyRef.current) await syncReturn();
    },

    /** The user does something in this window. */
    act: syncReturn,

    async reconnect() {
      const isWanted = () => isRunning && !isHidden && localDirtyRef.current;
      if (isWanted()) await run(async () => (isWanted() ? exchange() : undefined));
    },

    async close() {
      if (isRunning && localDirtyRef.current) await push(context, { beacon: true });
    },
  };

  function schedule() {
    stopWaiting();
    // A failed sync undoes its writes. Other windows take these for changes, and would try at once as well.
    const isSoon = !hasFailed && TAB_LIST_KEYS.some((key) => dirtyKeysRef.current.has(key));
    const sync = () => void (localDirtyRef.current && run(syncChanges));
    stopWaiting = startTimer(sync, isSoon ? SOON_MS : LATER_MS);
  }

  /** Never throws, since no caller waits for the result. What could not be sent is tried again later. */
  async function run(act: () => Promise<SyncOperationResult>) {
    const turn = takeTurn(async () => (isRunning ? act() : undefined));
    const result = await turn.catch((error) => {
      console.error('[Sync] Automatic sync failed:', error);
    });
    hasFailed = !result?.success;
    if (result?.success || result?.reason === 'account_changed') return;
    stopRetrying();
    if (isRunning && localDirtyRef.current) stopRetrying = startTimer(schedule, LATER_MS);
  }

  async function syncChanges(): Promise<SyncOperationResult> {
    if (context.pending.size) await settleOtherWindows();
    if (!localDirtyRef.current) return { success: true };
    return context.pending.size || !isRunning ? undefined : exchange();
  }

  /** Pulls before it pushes, since the cloud refuses changes from a device that lacks the last ones. */
  async function exchange(): Promise<SyncOperationResult> {
    const pulled = await pull(context, { allowDirty: true });
    return pulled?.success && localDirtyRef.current ? push(context) : pulled;
  }

  /** Other windows send their own changes: only what the cloud lacks is left to this one. */
  async function settleOtherWindows() {
    // Since this window knows the cloud's copy, no other has sent anything.
    const seen = storage.getItem('nefo-sync-remote-updated-at');
    if (context.cloudCopy.isOf(seen)) return context.promotePendingCrossTabKeys();
    const pending = new Map(context.pending);
    const texts = new Map([...pending.keys()].map((key) => [key, storage.getItem(key)]));
    const values = [...texts].map(([key, text]) => [key, parseStoredJson(key, text)]);
    const { data, error } = await context.withSyncRetry(
      () => context.sendSyncRequest('verify_sync_values', { p_values: Object.fromEntries(values) }),
      { label: 'verify_cross_tab_change' },
    );
    if (error || !isRecord(data) || (await context.checkAccount())) return;
    const matches = data.exists === true && isRecord(data.matches) ? data.matches : {};
    const isSent = (key: SyncedStorageKey) =>
      matches[key] === true && storage.getItem(key) === texts.get(key);
    context.settlePending(pending, new Set([...pending.keys()].filter(isSent)));
  }

  /** When users come back to this window, they may have changed something on another device. */
  async function syncReturn() {
    const isDue =
      isRunning &&
      isReturning &&
      !isHidden &&
      // Clocks may be set back.
      Math.abs(now() - returnedAt) > VISIBLE_PAUSE_MS &&
      context.mayTransfer(false) &&
      storage.getItem('nefo-sync-owner') === userId &&
      storage.getItem('nefo-sync-local-cleared-at') === null &&
      readDecision(host);
    if (!isDue) return;
    isReturning = false;
    returnedAt = now();
    await run(exchange);
  }
}
