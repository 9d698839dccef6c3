import { stampUserChanges } from '../../app/src/storage/userChanges';
import { createPageHost } from '../../app/src/sync/engine/createPageHost';
import { createSyncEngine } from '../../app/src/sync/engine/createSyncEngine';
import { listenToPage } from '../../app/src/sync/engine/listenToPage';
import type { SyncHost, SyncStatusAction } from '../../app/src/sync/engine/syncEngine';
import { watchStartup } from '../../app/src/sync/engine/watchStartup';

export type PageOptions = Required<Pick<SyncHost, 'supabase' | 'userId' | 'checkpoints'>> & {
  /** Writes tasks as earlier versions did, which noted nothing for a merge. */
  isOld: boolean;
};

/** Starts a window's engine as its screens do, and answers what the sync button does. */
export function startSync({ checkpoints, ...account }: Omit<PageOptions, 'isOld'>) {
  stampUserChanges();
  let engine: ReturnType<typeof createSyncEngine> | undefined;
  // The first screen is there sooner than all this.
  setTimeout(() => {
    const host = createPageHost({ ...account, isSyncEnabled: () => true, dispatch });
    engine = createSyncEngine({ ...host, checkpoints });
    engine.start();
    listenToPage(engine);
    engine.automatic.start();
    watchStartup(engine);
  }, 2000);

  return async () => {
    // A window that crashed meanwhile answers nobody.
    await engine?.syncNow({ force: true }).catch(() => {});
  };

  function dispatch(action: SyncStatusAction) {
    if (action.type !== 'SET_PENDING_DECISION') return;
    if (!action.pending) return engine?.automatic.start();
    engine?.automatic.stop();
    setTimeout(() => void engine?.resolveSyncDecision('merge').catch(() => {}), 5000);
  }
}
