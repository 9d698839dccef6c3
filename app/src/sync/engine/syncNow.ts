import type { SyncContext, SyncNowOptions, SyncOperationResult } from '../known/syncTypes';
import { pull } from '../receive/pull';
import { push } from '../send/push';

/** A second press on the button right after a sync has nothing new to tell. */
const REST_MS = 10_000;

/** Takes what is new in the cloud, then sends what is new here. */
export async function syncNow(
  context: SyncContext,
  options: SyncNowOptions | boolean = {},
): Promise<SyncOperationResult> {
  const {
    notify = true,
    force = false,
    ignorePendingDecision = false,
    startup = false,
    initialDelta,
  } = typeof options === 'boolean' ? { notify: options } : options;
  const { host, localDirtyRef, isSyncingRef, lastSyncRef } = context;
  if (!host.isOnline()) return;
  const isDirty = localDirtyRef.current;
  const isWhole = force || startup;
  if (!isWhole && isSyncingRef.current) return;
  if (!isWhole && !isDirty && Math.abs(host.now() - lastSyncRef.current) < REST_MS) {
    if (notify === true) host.showToast({ kind: 'no_change', direction: 'pull' });
    return;
  }

  const pulled = await pull(context, {
    force: isWhole,
    preferDelta: isWhole,
    allowDirty: startup || isDirty,
    // The upload says it if nothing has changed.
    notify: notify && isDirty && !startup ? 'if_changed' : notify,
    ignorePendingDecision,
    initialDelta,
  });
  if (!pulled?.success) return pulled ?? { success: false, reason: 'download_error' };
  lastSyncRef.current = host.now();

  if (!localDirtyRef.current && (startup || !isDirty)) return pulled;
  const hasTold = !isDirty || pulled.hasChanges;
  const pushed = await push(context, {
    notify: !startup && notify && hasTold ? 'if_changed' : !startup && notify,
    ignorePendingDecision,
  });
  return pushed?.success === false ? pushed : pulled;
}
