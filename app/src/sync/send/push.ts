import { findKeysMergedAs } from '../../storage/syncKeys';
import { isRecord } from '../../utils/isRecord';
import { findChangedKeys, readSyncedRawValues } from '../known/readSynced';
import type { PushOptions, SyncContext, SyncOperationResult } from '../known/syncTypes';
import { pull } from '../receive/pull';
import { sendChanges } from './sendChanges';
import { sendWithPage } from './sendWithPage';

/** Uploads that another device may overtake before this one gives up. */
const MAX_REFUSALS = 3;

/**
 * Between two devices, only the times of their changes decide about these. All times go along with each
 * upload: one that came without its value, as of another window's change, would bring an old value back.
 */
const TIMED_KEYS = findKeysMergedAs('setting', 'settings', 'tabs', 'choice', 'choiceOrUnion');

/** Sends what has changed here. What other devices have sent meanwhile is merged first. */
export async function push(
  context: SyncContext,
  options: PushOptions | boolean = {},
): Promise<SyncOperationResult> {
  const {
    force = false,
    beacon = false,
    notify = false,
    ignorePendingDecision = false,
  } = typeof options === 'boolean' ? { force: options } : options;
  const { storage, showToast } = context.host;

  if (!context.mayTransfer(ignorePendingDecision)) return;
  // After a device was cleared, it sends nothing until it has pulled the account's data.
  if (!force && storage.getItem('nefo-sync-local-cleared-at') !== null) return;
  if (!force && !context.localDirtyRef.current) {
    if (notify === true) showToast({ kind: 'no_change', direction: 'push' });
    return;
  }
  const changedKeys = findChangedKeys(context.lastTexts, readSyncedRawValues(storage));
  context.markForUpload(changedKeys.filter((key) => TIMED_KEYS.includes(key)));
  if (beacon) return sendWithPage(context);

  // An import that replaces the cloud's copy has no use for it.
  const isImport = force && storage.getItem('nefo-import-overwrite-cloud') === 'true';
  const readVersion = () =>
    isImport ? readCloudVersion(context) : storage.getItem('nefo-sync-remote-updated-at');
  let seen = await readVersion();
  for (let refusals = 0; ; refusals++) {
    const isLast = refusals === MAX_REFUSALS;
    const result = await sendChanges(context, { force, notify, seen: seen ?? '', isLast });
    if (result !== 'unseen') return result;
    if (!isImport) {
      const pulled = await pull(context, {
        force: true,
        preferDelta: true,
        allowDirty: true,
        ignorePendingDecision,
      });
      if (!pulled?.success) return pulled ?? { success: false, reason: 'upload_error' };
    }
    seen = await readVersion();
  }
}

async function readCloudVersion({ withSyncRetry, sendSyncRequest }: SyncContext) {
  const { data } = await withSyncRetry(() => sendSyncRequest('get_sync_info', {}), {
    label: 'get_sync_info',
  });
  return isRecord(data) && typeof data.updated_at === 'string' ? data.updated_at : null;
}
