import type { SupabaseClient } from '@supabase/supabase-js';
import type { createSyncContext } from '../engine/createSyncContext';
import type { SyncedValues, SyncMeta } from '../merge/buildMergePlan';
import type { ChangeCategory } from '../merge/countChanges';
import type { SyncCheckpointStore } from '../receive/createSyncCheckpointStore';
import type { PatchRequest, SyncPullResult } from './wireRecords';

export type SyncActivity = 'idle' | 'pull' | 'push' | 'both';
export type SyncDirection = Exclude<SyncActivity, 'idle'>;
export type SyncDecisionReason = 'foreign' | 'new_local';

export type SyncStatusState = {
  isSyncing: boolean;
  syncActivity: SyncActivity;
  lastSync: string | null;
  /** Since when changes could not be sent. */
  failedSince: string | null;
  pendingSyncDecision: boolean;
  pendingSyncDecisionReason: SyncDecisionReason | null;
};

export type SyncStatusAction =
  | { type: 'BEGIN_SYNC'; direction: SyncDirection }
  | { type: 'END_SYNC' }
  | { type: 'SET_LAST_SYNC'; value: string | null }
  | { type: 'SET_FAILED_SINCE'; value: string | null }
  | { type: 'SET_PENDING_DECISION'; pending: boolean; reason: SyncDecisionReason | null };

export type SyncToastDetail =
  | { kind: 'no_change'; direction: 'pull' | 'push' }
  | { kind: 'error'; direction: 'pull' | 'push'; reason: string; isFull?: boolean }
  | {
      kind: 'success';
      direction: 'pull' | 'push';
      count: number;
      categories: readonly ChangeCategory[];
    };

export type SyncFailure =
  | 'busy'
  | 'session_error'
  | 'account_changed'
  /** The operation took too long, and can go on in a new turn. */
  | 'turn_ended'
  | 'local_cleared'
  | 'download_error'
  | 'local_changed'
  | 'upload_error'
  | 'egress_limit';

/** Undefined if there was nothing to do, or if the user has already been told of the failure. */
export type SyncOperationResult =
  | undefined
  | { success: false; reason: SyncFailure }
  | { success: true; hasChanges?: boolean; remoteData?: SyncedValues; coalesced?: true };

/** `if_changed` tells the user of counted changes and of errors only. */
export type SyncNotice = boolean | 'if_changed';

/** All of the cloud's data, downloaded earlier in the same turn. */
export type InitialDelta = { userId: string; snapshot: string; data: SyncPullResult };

export type PullOptions = {
  force?: boolean;
  notify?: SyncNotice;
  ignorePendingDecision?: boolean;
  allowDirty?: boolean;
  preferDelta?: boolean;
  initialDelta?: InitialDelta;
};

export type PushOptions = {
  force?: boolean;
  beacon?: boolean;
  notify?: SyncNotice;
  ignorePendingDecision?: boolean;
};

export type SyncNowOptions = {
  notify?: SyncNotice;
  force?: boolean;
  ignorePendingDecision?: boolean;
  startup?: boolean;
  initialDelta?: InitialDelta;
};

/** The account's backend, as far as the engine asks it. */
export type SyncCloud = Pick<SupabaseClient, 'auth' | 'rpc'>;

/** The page around an engine. It is handed in, so that one process can be several devices. */
export type SyncHost = {
  supabase: SyncCloud;
  userId: string;
  storage: SyncStorage;
  /** None where the page has no secure origin. */
  locks?: Pick<LockManager, 'request'>;
  crypto?: Crypto;
  checkpoints?: SyncCheckpointStore;
  /** Removes what windows keep outside of page storage, and waits until all others have started anew. */
  clearRest?: () => Promise<void>;
  now: () => number;
  isOnline: () => boolean;
  isSyncEnabled: () => boolean;
  /** Sends a patch that outlives the page, and waits for nothing. */
  sendBeacon: (request: PatchRequest, accessToken: string) => void;
  dispatch: (action: SyncStatusAction) => void;
  showToast: (detail: SyncToastDetail) => void;
  /** Starts a timer and returns how to stop it. If missing, the page's own timers are used. */
  startTimer?: StartTimer;
  /** For how long a first upload shows at least. */
  indicatorMs?: number;
};

type StartTimer = (act: () => void, milliseconds: number) => () => void;

/** Page storage. What is written through it is told to every window, and is no change of the user's. */
export type SyncStorage = {
  getItem: (key: string) => string | null;
  setItem: (key: string, text: string) => void;
  removeItem: (key: string) => void;
  keys: () => readonly string[];
  /** Whether storage can take so many characters more. */
  hasRoom: (length: number) => boolean;
};

/** What the engine's operations share. Nothing of it survives a reload. */
export type SyncContext = ReturnType<typeof createSyncContext>;

export type LocalSyncSnapshot = { localMeta: SyncMeta; hasLocalData: boolean };

export type RemoteSyncData = {
  remoteData?: SyncedValues | null;
  remoteMeta?: SyncMeta | null;
  initialDelta?: InitialDelta;
  retry?: boolean;
};

export type RemoteDataOptions = {
  existenceOnly?: boolean;
  isCurrent?: () => boolean;
  inTurn?: boolean;
};

/** Any other choice than these two keeps the cloud's copy without removing anything here first. */
export type SyncDecision = 'merge' | 'overwrite_local' | (string & {});

export type StartupAnswer = SyncOperationResult | { retry: true };
