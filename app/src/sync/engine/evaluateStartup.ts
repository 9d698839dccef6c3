import { isMadeByUser } from '../../storage/isMadeByUser';
import { parseOr } from '../../storage/storedText';
import { SYNCED_STORAGE_KEYS } from '../../storage/syncKeys';
import { buildLocalDataSnapshot } from '../known/readSynced';
import type {
  RemoteSyncData,
  StartupAnswer,
  SyncContext,
  SyncDecisionReason,
  SyncStorage,
} from '../known/syncTypes';
import { isSameValue } from '../merge/canonicalJson';
import { pull } from '../receive/pull';
import { push } from '../send/push';
import { takeOverDevice } from './clearLocalSyncData';
import type { Startup } from './coordinateStartup';
import { getLocalSyncSnapshot, shouldPromptForNewLocalData } from './getLocalSyncSnapshot';
import { pushLocalToCloudForUser } from './pushLocalToCloudForUser';
import { isForeign, readDecision, rememberDecision } from './syncDecision';
import { syncNow } from './syncNow';

const RETRY = { retry: true } as const;

/**
 * Decides how this device's data and the cloud's come together, before anything is synchronised by
 * itself. What it found may change while it waits for an answer: then it has to look again.
 */
export async function evaluateStartup(
  startup: Startup,
  isAlive = () => true,
  hasJustSignedIn = true,
): Promise<StartupAnswer> {
  const { context } = startup;
  const { storage } = context.host;
  const readState = () => [...FLAGS, ...SYNCED_STORAGE_KEYS].map((key) => storage.getItem(key));
  const state = readState();
  const isCurrent = () => isAlive() && readState().every((text, index) => text === state[index]);

  if (isForeign(context.host)) {
    // Two tabs with an account each must not take the device from each other.
    if (!hasJustSignedIn || hasWords(storage)) return ask(context, 'foreign');
    // What is left of the former user, such as settings, is removed without a question.
    await takeOverDevice(context);
    return RETRY;
  }
  return isImportWaiting(storage)
    ? finishImport(context, isCurrent)
    : meetCloud(startup, isCurrent);
}

/** Until its data and the cloud's have come together, nothing else is synchronised. */
export const isImportWaiting = (storage: Pick<SyncStorage, 'getItem'>) =>
  ['nefo-sync-paused', 'nefo-import-overwrite-cloud'].some(
    (key) => storage.getItem(key) === 'true',
  );

const readFlags = (storage: SyncStorage) =>
  JSON.stringify(FLAGS.map((key) => storage.getItem(key)));

const FLAGS = [
  'nefo-sync-owner',
  'nefo-sync-enabled',
  'nefo-sync-paused',
  'nefo-import-overwrite-cloud',
  'nefo-sync-local-cleared-at',
];

/** Whether the user has written anything here, also in the trash and in keys that are not synced. */
const hasWords = (storage: SyncStorage) =>
  storage.keys().some((key) => isMadeByUser(key, parseOr<unknown>(storage.getItem(key), null)));

function ask({ host }: SyncContext, reason: SyncDecisionReason) {
  host.dispatch({ type: 'SET_PENDING_DECISION', pending: true, reason });
  return undefined;
}

/** After an import, either the cloud's data comes to the imported, or that takes its place. */
async function finishImport(
  context: SyncContext,
  isCurrent: () => boolean,
): Promise<StartupAnswer> {
  const { storage, userId } = context.host;
  const session = await context.getSyncSession();
  if (typeof session === 'string') return { success: false, reason: session };
  if (!isCurrent()) return RETRY;

  storage.setItem('nefo-sync-owner', userId);
  const flags = readFlags(storage);
  const isOverwrite = storage.getItem('nefo-import-overwrite-cloud') === 'true';
  // Keys that the backup lacks are removed from the cloud as well.
  if (isOverwrite) context.markForUpload(SYNCED_STORAGE_KEYS);
  const transfer = isOverwrite ? push : pull;
  const answer = await transfer(context, {
    force: true,
    notify: true,
    ignorePendingDecision: true,
  });
  if (!answer?.success) return answer?.reason === 'busy' ? RETRY : answer;
  // Another window may have imported something else meanwhile.
  if (readFlags(storage) !== flags) return RETRY;
  storage.removeItem('nefo-import-overwrite-cloud');
  storage.removeItem('nefo-sync-paused');
  rememberDecision(context.host);
  return answer;
}

async function meetCloud(
  { context, fetchRemote }: Startup,
  isCurrent: () => boolean,
): Promise<StartupAnswer> {
  const { host } = context;
  const { storage, userId } = host;
  const isCleared = storage.getItem('nefo-sync-local-cleared-at') !== null;
  const isOwn = storage.getItem('nefo-sync-owner') === userId;
  const isDecided = readDecision(host) !== null;

  const existenceOnly = isOwn && isDecided && !isCleared;
  const remote = await fetchRemote({ existenceOnly, isCurrent });
  if (remote.retry) return RETRY;
  const session = await context.getSyncSession();
  if (typeof session === 'string') return { success: false, reason: session };
  if (!isCurrent()) return RETRY;

  if (!remote.remoteData) return sendFirstCopy(context);
  if (!isCleared && !isDecided && isNewHere(context, remote)) return ask(context, 'new_local');

  rememberDecision(host, existenceOnly ? undefined : remote.remoteMeta);
  if (isDecided) console.log('[Sync] App launch detected, performing auto-sync...');
  return syncNow(context, {
    startup: true,
    force: true,
    notify: isDecided ? 'if_changed' : true,
    ignorePendingDecision: true,
    initialDelta: remote.initialDelta,
  });
}

async function sendFirstCopy(context: SyncContext): Promise<StartupAnswer> {
  const { storage, userId } = context.host;
  storage.removeItem('nefo-sync-local-cleared-at');
  // Stored before the upload, so that even if this fails, no other account takes this data for its own.
  storage.setItem('nefo-sync-owner', userId);
  const { hasLocalData } = getLocalSyncSnapshot(context);
  const answer = hasLocalData ? await pushLocalToCloudForUser(context, userId) : undefined;
  if (!hasLocalData || answer?.success) rememberDecision(context.host);
  return answer;
}

/** Whether there is something of the user's own that the cloud does not have. */
function isNewHere(context: SyncContext, { remoteData, remoteMeta }: RemoteSyncData): boolean {
  const { localMeta } = getLocalSyncSnapshot(context);
  const local = buildLocalDataSnapshot(context.host.storage);
  return (
    shouldPromptForNewLocalData(context, localMeta, remoteMeta) &&
    SYNCED_STORAGE_KEYS.some(
      (key) => isMadeByUser(key, local[key]) && !isSameValue(local[key], remoteData?.[key]),
    )
  );
}
