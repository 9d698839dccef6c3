import { stampUserChanges } from '../../app/src/storage/userChanges';
import { createPageHost } from '../../app/src/sync/engine/createPageHost';
import { createSyncEngine } from '../../app/src/sync/engine/createSyncEngine';
import { listenToPage } from '../../app/src/sync/engine/listenToPage';
import { watchStartup } from '../../app/src/sync/engine/watchStartup';
import type { SyncHost, SyncStatusAction } from '../../app/src/sync/known/syncTypes';

export type PageOptions = Required<Pick<SyncHost, 'supabase' | 'userId' | 'checkpoints'>> & {
  isSignedIn: boolean;
  /** Writes tasks like earlier versions, which noted nothing for a merge. */
  isOld: boolean;
};

/** Starts a window's engine as its screens do, while the user is signed in. */
export function startSync({ checkpoints, isSignedIn, ...account }: Omit<PageOptions, 'isOld'>) {
  stampUserChanges();
  let engine: ReturnType<typeof createSyncEngine> | undefined;
  let stop = () => {};
  // As in the application, sync starts only after the first screen.
  if (isSignedIn) stop = startIn(2000);

  return {
    /** What the sync button does. */
    async sync() {
      // If the window crashes meanwhile, the sync fails.
      await engine?.syncNow({ force: true }).catch(() => {});
    },
    signIn() {
      stop = startIn(0);
    },
    /** A patient user waits until the last changes are sent. */
    async signOut(isPatient: boolean) {
      if (isPatient) await engine?.sendUnsent().catch(() => {});
      stop();
    },
  };

  function startIn(milliseconds: number) {
    const stops = [() => clearTimeout(timer)];
    const timer = setTimeout(() => {
      const host = createPageHost({ ...account, isSyncEnabled: () => true, dispatch });
      const started = createSyncEngine({ ...host, checkpoints });
      engine = started;
      started.start();
      const stopListening = listenToPage(started);
      started.automatic.start();
      const watch = watchStartup(started);
      stops.push(watch.stop, started.automatic.stop, stopListening, started.stop);
    }, milliseconds);
    return () => {
      for (const end of stops) end();
      engine = undefined;
    };
  }

  function dispatch(action: SyncStatusAction) {
    if (action.type !== 'SET_PENDING_DECISION') return;
    if (!action.pending) return engine?.automatic.start();
    engine?.automatic.stop();
    setTimeout(() => void engine?.resolveSyncDecision('merge').catch(() => {}), 5000);
  }
}
