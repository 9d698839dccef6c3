import type { Session, SupabaseClient } from '@supabase/supabase-js';
import type { SyncCheckpointStore } from '../transfer/createSyncCheckpointStore';
import type { createSyncCoordinator } from '../transfer/createSyncCoordinator';
import type { createSyncDownloader } from '../transfer/createSyncDownloader';
import type { SyncedValues, SyncMeta } from './buildMergePlan';
import type { createCloudCopy } from './cloudCopy';
import type { ChangeCategory } from './countChanges';
import type { createChangeNotes } from './createChangeNotes';
import type { SyncedTexts } from './readSynced';
import type { HashText } from './syncHashes';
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
  /** It took too long, and can go on in a new turn. */
  | 'turn_ended'
  | 'local_cleared'
  | 'download_error'
  | 'local_changed'
  | 'upload_error'
  | 'egress_limit';

/** Nothing where there was nothing to do, or where the user has been told of the failure already. */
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
  /** Answers how to stop it. Without one, the page's own timers run. */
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
};

type Ref<Value> = { current: Value };

/** What the engine's operations share. Nothing of it survives a reload. */
export type SyncContext = ReturnType<typeof createChangeNotes> & {
  host: SyncHost;
  coordinator: ReturnType<typeof createSyncCoordinator>;
  downloader: ReturnType<typeof createSyncDownloader>;
  /** Has more room than page storage. */
  checkpoints: SyncCheckpointStore;
  hashText: HashText;
  startTimer: StartTimer;

  isSyncingRef: Ref<boolean>;
  /** When this window last asked for everything that is new. */
  lastSyncRef: Ref<number>;
  /** How many requests the cloud has answered. */
  answersRef: Ref<number>;
  /** Brings the automatic sync, while it runs, to the changes that were just noted. */
  scheduleRef: Ref<(() => void) | undefined>;
  /** What was stored after the last transfer: against it, the next upload counts its changes. */
  lastTexts: SyncedTexts;
  cloudCopy: ReturnType<typeof createCloudCopy>;
  /** Once the cloud has all of these, other windows need not ask for a while. */
  rememberShared: (texts: SyncedTexts) => Promise<void>;
  isDecisionPending: () => boolean;
  /** Offline, while the user has to decide, and between an import and the next start, nothing moves. */
  mayTransfer: (ignorePendingDecision: boolean) => boolean;

  /** Whose session was the last one, and its token: a page that closes cannot ask. */
  sessionRef: Ref<Session | null>;
  /** The session, if it is still this user's; else why the operation has to end. */
  getSyncSession: () => Promise<Session | SyncFailure>;
  /** Why the operation has to end: also where the data of this device belongs to somebody else. */
  checkAccount: () => Promise<SyncFailure | undefined>;
  /** Answers every failure, and throws none. */
  sendSyncRequest: (
    procedure: string,
    values: Record<string, unknown>,
  ) => Promise<{ data: unknown; error: unknown }>;
  withSyncRetry: <Answer extends { error: unknown }>(
    call: () => Promise<Answer>,
    options: { label: string; maxAttempts?: number },
  ) => Promise<Answer>;

  /** No change of the user's. */
  writeSyncedValue: (key: string, text: string | null) => void;
  /** Tells the user that this device is in step with the cloud. */
  noteLastSync: () => void;

  beginSyncIndicator: (direction: SyncDirection) => void;
  endSyncIndicator: () => void;
};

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

/** What decides how this device's data and the cloud's meet, inside one turn. */
export type StartupContext = Pick<
  SyncEngine,
  | 'dispatch'
  | 'getLocalSyncSnapshot'
  | 'getStableMetaSignature'
  | 'buildLocalDataSnapshot'
  | 'shouldPromptForNewLocalData'
  | 'pull'
  | 'push'
  | 'syncNow'
  | 'pushLocalToCloudForUser'
  | 'fetchRemoteSyncData'
> &
  Pick<SyncContext, 'host' | 'getSyncSession' | 'markForUpload'> & {
    takeOverDevice: () => Promise<void>;
  };

export type SyncEngine = SyncStatusState & {
  dispatch: (action: SyncStatusAction) => void;
  push: (options?: PushOptions | boolean) => Promise<SyncOperationResult>;
  pull: (options?: PullOptions | boolean) => Promise<SyncOperationResult>;
  syncNow: (options?: SyncNowOptions | boolean) => Promise<SyncOperationResult>;
  sendUnsent: () => Promise<boolean>;
  pushLocalToCloudForUser: (userId: string) => Promise<SyncOperationResult>;
  resolveSyncDecision: (choice: SyncDecision) => Promise<SyncOperationResult>;
  clearLocalSyncData: () => Promise<void>;
  coordinateStartup: (
    evaluate: (context: StartupContext) => Promise<StartupAnswer>,
  ) => Promise<StartupAnswer>;
  isSyncingRef: Ref<boolean>;
  localDirtyRef: Ref<boolean>;
  isSyncEnabledRef: Ref<boolean>;
  buildLocalDataSnapshot: () => SyncedValues;
  getLocalSyncSnapshot: () => LocalSyncSnapshot;
  shouldPromptForNewLocalData: (localMeta: unknown, remoteMeta: unknown) => boolean;
  fetchRemoteSyncData: (userId: string, options?: RemoteDataOptions) => Promise<RemoteSyncData>;
  getStableMetaSignature: (meta: unknown) => string;
};
