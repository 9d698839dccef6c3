import { readSyncSnapshot } from '../known/readSynced';
import type { SyncContext, SyncDecision, SyncOperationResult } from '../known/syncTypes';
import { fetchRemoteSyncData } from '../receive/fetchRemoteSyncData';
import { takeOverDevice } from './clearLocalSyncData';
import { dropSyncedValues, isForeign, rememberDecision } from './syncDecision';
import { syncNow } from './syncNow';

/** What the user wants done with the data of this device. */
export async function resolveSyncDecision(
  context: SyncContext,
  choice: SyncDecision,
): Promise<SyncOperationResult> {
  const { host, coordinator } = context;
  if (!host.isOnline()) return;
  // Nothing goes from here before all that takes its place has arrived.
  const remote = await fetchRemoteSyncData(context, host.userId, { inTurn: true }).catch(
    (error: Error) => {
      // A long download goes on in the next turn.
      if (coordinator.signal.aborted) return null;
      host.showToast({ kind: 'error', direction: 'pull', reason: error.message });
      throw error;
    },
  );
  const session = await context.getSyncSession();
  if (typeof session === 'string') return { success: false, reason: session };
  if (!remote || coordinator.signal.aborted) return { success: false, reason: 'turn_ended' };
  const { initialDelta, remoteMeta } = remote;

  if (isForeign(host)) await takeOverDevice(context);
  else if (choice === 'overwrite_local') dropSyncedValues(context);
  else if (choice !== 'merge') context.forgetChanges();
  rememberDecision(host, remoteMeta);
  return syncNow(context, {
    startup: true,
    force: true,
    notify: true,
    ignorePendingDecision: true,
    initialDelta: initialDelta && { ...initialDelta, snapshot: readSyncSnapshot(host.storage) },
  });
}
