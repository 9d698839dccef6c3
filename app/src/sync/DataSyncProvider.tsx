/*
 * Joins the sync engine with the switch that turns it on or off, and passes both on through a
 * context. The switch lives in storage and is mirrored in state, so a change made elsewhere
 * arrives through the storage listener. While there is a user and sync is on, a startup watch
 * runs, and a manual sync can start that same watch when an import is waiting. Failures are
 * gathered from toast events and from syncNow, and count until lastSync moves on.
 */
import { type ReactNode, useEffect, useMemo, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { useStableFunctions } from '../hooks/useStableFunctions';
import { cloudClient } from '../services/cloudClient';
import { quietStorage } from '../storage/quietStorage';
import { reportLocalFailure } from '../storage/reportLocalFailure';
import { listenToStorage, parseOr, readText, writeText } from '../storage/storedText';
import { inTime } from '../utils/inTime';
import { useAuth } from './account/useAuth';
import { isImportWaiting } from './engine/evaluateStartup';
import { useSyncEngine } from './engine/useSyncEngine';
import { watchStartup } from './engine/watchStartup';
import { DataSyncContext, type DataSyncContextValue } from './useSync';

const SWITCH_KEY = 'nefo-sync-enabled';

export type DataSyncProviderProps = {
  children: ReactNode;
  testRef?: Parameters<typeof useSyncEngine>[0]['testRef'];
};

/** Synchronises the signed-in user's data, and gives the screens the state and the commands of the sync. */
export function DataSyncProvider({ children, testRef }: DataSyncProviderProps) {
  const { user } = useAuth();
  const [isSyncEnabled, setIsSyncEnabled] = useState(readSwitch);
  const engine = useSyncEngine({ supabase: cloudClient, user, isSyncEnabled, testRef });
  const { dispatch, coordinateStartup, lastSync } = engine;
  const userId = user?.id;

  useEffect(
    () =>
      listenToStorage((key) => {
        // A null key means that the whole storage was cleared, which may have taken the switch
        // with it.
        if (key === SWITCH_KEY || key === null) setIsSyncEnabled(readSwitch());
      }),
    [],
  );

  // Keeps the user of the first render for good. The watch below can so tell a user who was
  // already there (false) from one who signed in later (true).
  const [firstUserId] = useState(userId);
  const startup = useRef<ReturnType<typeof watchStartup>>(undefined);
  useEffect(() => {
    if (!userId || !isSyncEnabled) return;
    const watch = watchStartup({ coordinateStartup }, userId !== firstUserId);
    // Kept in a ref so that syncNow reaches the watch now running. The cleanup stops it before
    // another user or a flipped switch starts the next.
    startup.current = watch;
    return watch.stop;
  }, [userId, firstUserId, isSyncEnabled, coordinateStartup]);

  // Remembers which lastSync was current at the failure, not just that there was one. The next
  // successful sync changes lastSync and so ends the failure without any reset.
  const [failure, setFailure] = useState<{ lastSync: string | null }>();
  useEffect(() => {
    const hear = ({ detail }: WindowEventMap['nefo-sync-toast']) => {
      // Local messages are about storing on this device and say nothing of the sync. Of the
      // others, an error sets the failure and any other kind clears it.
      if (!detail || detail.scope === 'local') return;
      setFailure(detail.kind === 'error' ? { lastSync } : undefined);
    };
    window.addEventListener('nefo-sync-toast', hear);
    return () => window.removeEventListener('nefo-sync-toast', hear);
  }, [lastSync]);

  const commands = useStableFunctions({
    toggleSyncEnabled() {
      setIsSyncEnabled(!isSyncEnabled);
      try {
        writeText(SWITCH_KEY, JSON.stringify(!isSyncEnabled));
        // Here isSyncEnabled still has its value from before the click, so this runs when sync is
        // being switched on, which also ends a pause.
        if (!isSyncEnabled) writeText('nefo-sync-paused', null);
      } catch (error) {
        reportLocalFailure(error);
      }
    },
    async clearLocalSyncData() {
      await engine.clearLocalSyncData();
      // The screens still hold some of the data in memory.
      location.reload();
    },
    async resolveSyncDecision(choice) {
      // Either answer asks for the account's data, so sync is switched on.
      if (!isSyncEnabled) flushSync(commands.toggleSyncEnabled);
      return engine.resolveSyncDecision(choice);
    },
    // Gives a plain yes or no: running out of time and failing to send both end as false, so the
    // caller can ask the user what to do.
    sendUnsent: () => inTime(engine.sendUnsent, LONGEST_FAREWELL_MS).catch(() => false),
    // The caller's options come last and win: { notify: false } makes the push silent.
    pushToCloud: (options) => engine.push({ notify: true, ...toOptions(options) }),
    pullFromCloud: (options) => engine.pull({ notify: true, ...toOptions(options) }),
    async syncNow(given) {
      if (!navigator.onLine || cloudClient.localOnly) return false;
      const options = { notify: true, force: true, ...toOptions(given) };
      console.log('[Sync] Starting sync...', { notify: options.notify, force: options.force });
      try {
        // A waiting import has to go through the startup. With no watch running, there is no
        // answer, and UNDECIDED makes the sync count as failed.
        const result = isImportWaiting(quietStorage)
          ? ((await startup.current?.start()) ?? UNDECIDED)
          : await engine.syncNow(options);
        // An empty result counts as success, but an object needs a true `success`. So undefined
        // passes, while { success: false } is thrown and handled like any other error below.
        if (result && !('success' in result && result.success)) throw result;
        console.log('[Sync] Sync completed successfully.');
        return true;
      } catch (error) {
        console.error('[Sync] Sync failed:', error);
        dispatch({ type: 'END_SYNC' });
        setFailure({ lastSync });
        return false;
      }
    },
  } satisfies Partial<DataSyncContextValue>);

  // Without a failure, the left side is undefined and never equals lastSync, which is null before
  // the first sync. A failure before any sync compares null with null and counts.
  const hasFailed = engine.failedSince !== null || failure?.lastSync === lastSync;
  // The commands must come after the engine, since they replace its functions of the same name,
  // such as sendUnsent with its time limit.
  const value = useMemo(
    () => ({
      ...engine,
      isSyncEnabled,
      setIsSyncEnabled,
      hasFailed,
      ...commands,
      pullFromCloudReadOnly: commands.pullFromCloud,
    }),
    [engine, isSyncEnabled, hasFailed, commands],
  );
  return <DataSyncContext value={value}>{children}</DataSyncContext>;
}

/** Signing out waits no longer than this for the last changes to be sent. */
const LONGEST_FAREWELL_MS = 5000;

const UNDECIDED = { success: false } as const;

/**
 * Only a stored `false` switches sync off, so a device that never stored a choice has it on.
 */
const readSwitch = () => parseOr<unknown>(readText(SWITCH_KEY), true) !== false;

/** A button may pass its event in place of options. */
const toOptions = (given?: object) => (given && 'nativeEvent' in given ? {} : given);
