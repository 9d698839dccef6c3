/*
 * Builds a sync engine for the signed-in user and turns the actions it dispatches into React state
 * for the screens. Actions from the engine, from storage listeners and from the cleanup all pass
 * through one reducer. Layout effects start the engine and connect it to the page; the automatic
 * sync follows in a passive effect, which React runs later, so it finds the engine started.
 */
import { useEffect, useLayoutEffect, useMemo, useReducer, useRef } from 'react';
import { listenToStorage, readText } from '../../storage/storedText';
import type { SyncCloud, SyncStatusAction, SyncStatusState } from '../known/syncTypes';
import { FAILED_KEY } from '../known/unsentChanges';
import { createPageHost } from './createPageHost';
import { createSyncEngine } from './createSyncEngine';
import { listenToPage } from './listenToPage';
import { isDecided } from './syncDecision';

type SyncTestHandle = ReturnType<typeof toTestHandle>;

type EngineOptions = {
  supabase: SyncCloud;
  user: { id: string } | null | undefined;
  isSyncEnabled: boolean;
  testRef?: { current: SyncTestHandle | null };
};

/** Runs this window's engine for the signed-in user, and tells the screens what it does. */
export function useSyncEngine({ supabase, user, isSyncEnabled, testRef }: EngineOptions) {
  const userId = user?.id ?? '';
  const [status, dispatch] = useReducer(syncStatusReducer, null, readStatus);
  // The engine reads the setting through this ref, so switching sync on or off does not build a
  // new engine and lose what the old one holds in memory.
  const isSyncEnabledRef = useRef(isSyncEnabled);
  useLayoutEffect(() => {
    isSyncEnabledRef.current = isSyncEnabled;
  });

  const engine = useMemo(() => {
    const isOn = () => isSyncEnabledRef.current;
    // Undefined without a test handle, which leaves the duration to the host; 0 with one, so tests
    // need not wait for the indicator.
    const indicatorMs = testRef && 0;
    return createSyncEngine(
      createPageHost({ supabase, userId, isSyncEnabled: isOn, dispatch, indicatorMs }),
    );
  }, [supabase, userId, testRef]);

  useLayoutEffect(() => {
    engine.start();
    const stopListening = listenToPage(engine);
    if (testRef) testRef.current = toTestHandle(engine);
    return () => {
      stopListening();
      engine.stop();
      // The question what to do with this user's data must not be put to the next user.
      dispatch(NO_DECISION);
    };
  }, [engine, testRef]);

  // Another window may have sent all changes or cleared the storage, and then this one no longer shows a
  // failure.
  useEffect(
    () =>
      listenToStorage((key) => {
        if (key !== FAILED_KEY && key !== null) return;
        dispatch({ type: 'SET_FAILED_SINCE', value: readText(FAILED_KEY) });
      }),
    [],
  );

  const { pendingSyncDecision } = status;
  useEffect(() => {
    if (!pendingSyncDecision) return;
    // All windows ask, and the user answers in one of them.
    return listenToStorage(() => {
      // The answer consists of two stored texts, the owner and the decision, so any key may be the
      // one that completes it.
      if (isDecided(engine.context.host)) dispatch(NO_DECISION);
    });
  }, [engine, pendingSyncDecision]);

  const isAutomatic = userId !== '' && isSyncEnabled && !pendingSyncDecision;
  useEffect(() => {
    if (!isAutomatic) return;
    engine.automatic.start();
    // Handed over as a bare function, so stop has to work without `this`.
    return engine.automatic.stop;
  }, [engine, isAutomatic]);

  return useMemo(() => {
    // Takes the engine's inner parts and its lifecycle out of what the screens get. A new status
    // makes a new object, but the operations in it stay the same functions as long as the engine
    // does.
    const { context, automatic, start, stop, ...operations } = engine;
    const { isSyncingRef, localDirtyRef, host } = context;
    return {
      ...status,
      dispatch: host.dispatch,
      ...operations,
      isSyncingRef,
      localDirtyRef,
      isSyncEnabledRef,
    };
  }, [engine, status]);
}

const NO_DECISION = { type: 'SET_PENDING_DECISION', pending: false, reason: null } as const;

/**
 * React calls this for the first render only; later, lastSync and failedSince change through
 * actions alone.
 */
const readStatus = (): SyncStatusState => ({
  isSyncing: false,
  syncActivity: 'idle',
  lastSync: readText('nefo-last-sync'),
  failedSince: readText(FAILED_KEY),
  pendingSyncDecision: false,
  pendingSyncDecisionReason: null,
});

export function syncStatusReducer(
  state: SyncStatusState,
  action: SyncStatusAction,
): SyncStatusState {
  switch (action.type) {
    case 'BEGIN_SYNC': {
      const { direction } = action;
      // A push during a pull gives 'both', and so does any direction after that, until END_SYNC.
      // Turns are not counted, so the first END_SYNC leads back to 'idle'.
      const isAlone = state.syncActivity === 'idle' || state.syncActivity === direction;
      return { ...state, isSyncing: true, syncActivity: isAlone ? direction : 'both' };
    }
    case 'END_SYNC':
      return { ...state, isSyncing: false, syncActivity: 'idle' };
    case 'SET_LAST_SYNC':
      return { ...state, lastSync: action.value };
    case 'SET_FAILED_SINCE': {
      // The first failure counts, even if a full storage didn't take its time.
      const failedSince = action.value && (state.failedSince ?? action.value);
      // The same state object lets React skip a render when a repeated failure changes nothing.
      return failedSince === state.failedSince ? state : { ...state, failedSince };
    }
    // A null reason keeps the former one, so only pendingSyncDecision tells whether a question is
    // open.
    case 'SET_PENDING_DECISION':
      return {
        ...state,
        pendingSyncDecision: action.pending,
        pendingSyncDecisionReason: action.reason ?? state.pendingSyncDecisionReason,
      };
    default:
      return state;
  }
}

const toTestHandle = ({
  context: { localDirtyRef, dirtyKeysRef },
  push,
  pull,
  syncNow,
  pushLocalToCloudForUser,
  resolveSyncDecision,
}: ReturnType<typeof createSyncEngine>) => ({
  pushToCloud: push,
  pullFromCloud: pull,
  syncNow,
  pushLocalToCloudForUser,
  resolveSyncDecision,
  localDirtyRef,
  dirtyKeysRef,
});
