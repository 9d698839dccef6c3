import { SYNCED_STORAGE_KEYS } from '../../storage/syncKeys';
import { isRecord } from '../../utils/isRecord';
import { letPageWork } from '../../utils/letPageWork';
import { isLackOfRoom } from '../../utils/putText';
import { noteTexts } from '../known/noteTexts';
import { findChangedKeys, readSyncedRawValues, textOf } from '../known/readSynced';
import { showTransferred } from '../known/showTransferred';
import type {
  PullOptions,
  SyncContext,
  SyncFailure,
  SyncOperationResult,
} from '../known/syncTypes';
import { SENT_KEY } from '../known/unsentChanges';
import { beginPull, type PullStart } from './beginPull';
import { createPullWatch, isStop } from './createPullWatch';
import { downloadNews } from './downloadNews';
import { keepLastPull } from './lastPull';
import { mergeNews } from './mergeNews';

/** Takes what other devices have sent, and notes what they do not have yet. */
export async function pull(
  context: SyncContext,
  given: PullOptions | boolean = {},
): Promise<SyncOperationResult> {
  const options = typeof given === 'boolean' ? { force: given } : given;
  const { force, allowDirty, notify, ignorePendingDecision = false } = options;
  const { host, isSyncingRef, localDirtyRef } = context;
  if (!context.mayTransfer(ignorePendingDecision)) return;
  if (isSyncingRef.current) return fail('busy');
  // Local changes go first.
  if (!force && !allowDirty && localDirtyRef.current) return;
  const assertCurrent = createPullWatch(context);
  const failure = await context.checkAccount();
  if (failure) return fail(failure);
  if (isSyncingRef.current) return fail('busy');

  isSyncingRef.current = true;
  context.beginSyncIndicator('pull');
  try {
    return await takeNews(context, options, assertCurrent);
  } catch (error) {
    if (isStop(error)) return fail(error.reason);
    console.error('[Sync] Pull failed:', error);
    const { message, details, error_description, code } = Object(error);
    const reason = message || details || error_description || code || 'unknown_error';
    const isFull = isLackOfRoom(error);
    if (notify)
      host.showToast({ kind: 'error', direction: 'pull', reason: String(reason), isFull });
    return fail('download_error');
  } finally {
    isSyncingRef.current = false;
    host.dispatch({ type: 'END_SYNC' });
  }
}

const fail = (reason: SyncFailure) => ({ success: false, reason }) as const;
const NO_CHANGES = { hasChanges: false, success: true } as const;

async function takeNews(
  context: SyncContext,
  { force, notify = false, preferDelta, initialDelta }: PullOptions,
  assertCurrent: () => Promise<void>,
): Promise<SyncOperationResult> {
  const { storage, showToast } = context.host;
  context.promotePendingCrossTabKeys();
  if (!force && !(await hasNews(context))) {
    if (notify === true) showToast({ kind: 'no_change', direction: 'pull' });
    return NO_CHANGES;
  }

  const start = await beginPull(context);
  if (preferDelta) context.markForUpload(findSuspects(start));
  const isWhole = Boolean(force && !preferDelta);
  const news = await downloadNews(context, start, { assertCurrent, isWhole, initialDelta });
  if (!news) {
    offerAll(context, start);
    storage.removeItem('nefo-sync-local-cleared-at');
    return NO_CHANGES;
  }
  const { texts, hasChanges } = await mergeNews(context, start, news, assertCurrent);
  await letPageWork();
  const notes = await noteTexts(texts, start.last?.notes ?? null, start.parseTexts, start.hashText);
  await assertCurrent();
  await keepLastPull(context, news, notes);

  storage.removeItem('nefo-sync-local-cleared-at');
  context.noteLastSync();
  context.lastTexts = texts;
  await showTransferred(context, 'pull', start.texts, notify);
  await context.rememberShared(texts);
  // A download that stays is looked through once more the next time, and then dropped.
  await context.downloader.acknowledge(context.host.userId, news.checkpoint).catch(() => {});
  return { hasChanges, success: true, remoteData: news.data };
}

/** Whether there may be anything to merge. */
async function hasNews(context: SyncContext): Promise<boolean> {
  const { lastTexts, dirtyKeysRef, host, sendSyncRequest, withSyncRetry } = context;
  const version = host.storage.getItem('nefo-sync-remote-updated-at');
  // A change that this window does not know may come from one that closed before it could send it.
  const isKnown = findChangedKeys(lastTexts, readSyncedRawValues(host.storage)).every(
    (key) => key === 'nefo-sync-meta' || dirtyKeysRef.current.has(key),
  );
  if (!version || !isKnown) return true;
  const answer = await withSyncRetry(
    () => sendSyncRequest('check_sync', { p_last_pulled_at: version }),
    { label: 'check_sync' },
  ).catch(() => null);
  // A failure is no answer: then the download tells.
  return !isRecord(answer?.data) || answer.data.has_new_data !== false;
}

/** Keys that the cloud may lack. The merge finds out which, since a page that closed has noted nothing. */
const findSuspects = ({ last, texts }: PullStart) =>
  last
    ? [...last.changedKeys, ...last.manifest.pendingKeys]
    : SYNCED_STORAGE_KEYS.filter((key) => textOf(texts, key) !== null);

/** The cloud has lost the data that this device once shared with it. */
function offerAll({ host: { storage, userId }, markForUpload }: SyncContext, start: PullStart) {
  if (storage.getItem('nefo-sync-owner') !== userId) return;
  for (const key of ['nefo-sync-remote-updated-at', SENT_KEY]) storage.removeItem(key);
  markForUpload(findSuspects({ ...start, last: null }));
}
