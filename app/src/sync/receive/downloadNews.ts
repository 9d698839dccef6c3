import type { BoardItem } from '../../records/card/boardItem';
import { readStored } from '../../records/read/readStored';
import type { SyncedStorageKey } from '../../storage/syncKeys';
import { BOARD_KEY, BOARD_RECOVERY_KEY } from '../../utils/boardSync';
import { isRecord } from '../../utils/isRecord';
import { parseStoredJson } from '../known/buildSyncPatch';
import { BOARD_KEYS } from '../known/noteTexts';
import {
  EVERYTHING,
  findLocalBoardIds,
  findLocalItemIds,
  findRepairIds,
  pruneHashes,
} from '../known/pullRequest';
import { findChangedKeys, readSyncedRawValues, readSyncSnapshot } from '../known/readSynced';
import type { InitialDelta, SyncContext } from '../known/syncTypes';
import type { SyncHashManifest, SyncPullRequest, SyncPullResult } from '../known/wireRecords';
import type { SyncedValues } from '../merge/buildMergePlan';
import { TASK_LIST_SYNC_KEYS } from '../merge/taskListKeys';
import { applyDeltaHashes } from './applyDeltaHashes';
import type { PullStart } from './beginPull';
import { COMPACT_SYNC_KEYS } from './compactStrings';
import { createStop } from './createPullWatch';
import { loadSyncData } from './loadSyncData';

/** What the cloud has that this device may not have. */
export type News = {
  data: SyncedValues;
  version: string;
  hashes: SyncHashManifest;
  checkpoint?: string;
  request: SyncPullRequest;
  /** Whether the cloud sent only what has changed, and not all that it has. */
  isPartial: boolean;
  /** The lists of which only some records were sent. */
  partialKeys: readonly SyncedStorageKey[];
};

type DownloadOptions = {
  assertCurrent: () => Promise<void>;
  /** Everything, and not only what is new. */
  isWhole: boolean;
  initialDelta?: InitialDelta;
};

/** Null where the account has no data. Throws what the cloud or the network answers instead. */
export async function downloadNews(
  context: SyncContext,
  start: PullStart,
  { assertCurrent, isWhole, initialDelta }: DownloadOptions,
): Promise<News | null> {
  const { storage, userId } = context.host;
  const isInitial =
    initialDelta?.userId === userId && initialDelta.snapshot === readSyncSnapshot(storage);
  if (isInitial) return readNews(initialDelta.data, EVERYTHING);

  const { last, texts, parseTexts } = start;
  const known = parseTexts(texts, COMPACT_SYNC_KEYS);
  const request = last && !isWhole ? buildRequest(context, last, known) : EVERYTHING;
  const news = await load(request);
  await assertCurrent();
  if (!news?.isPartial) return news;
  const changedKeys = findChangedKeys(texts, readSyncedRawValues(storage));
  const isOutdated = changedKeys.some((key) => isUnanswered(key, news));
  const isBoardOutdated = changedKeys.some((key) => BOARD_KEYS.includes(key));
  if (!isOutdated && (!isBoardOutdated || request.force_board)) return news;

  // What was changed during the download can only be merged with what the cloud has of it.
  const textsNow = readSyncedRawValues(storage);
  const next = await load({
    ...request,
    hashes: isOutdated ? null : request.hashes,
    force_board: true,
    local_ids: [],
  }).catch(() => null);
  await assertCurrent();
  if (!next) throw createStop('download_error');
  const isOutdatedAgain = findChangedKeys(textsNow, readSyncedRawValues(storage)).some(
    (key) => key !== 'nefo-sync-meta' && !(key in next.data),
  );
  if (next.isPartial && isOutdatedAgain) throw createStop('local_changed');
  return next;

  async function load(request: SyncPullRequest) {
    const { data, error } = await loadSyncData(context, request, known).catch((error) => ({
      data: null,
      error,
    }));
    // Whatever cut the download, the reason may be that nobody waits for it any more.
    if (error) await assertCurrent();
    if (error || !data) throw error;
    try {
      if (data.exists !== false) return readNews(data, request);
    } catch (error) {
      // If this unreadable download were kept, the next attempt would read it again.
      await context.downloader.clear(userId);
      throw error;
    }
    await context.downloader.acknowledge(userId, data._checkpoint);
    return null;
  }
}

/**
 * Asks for what is new in the cloud, and for what has changed here, to merge both. What was still to be sent
 * after the last pull is needed as a whole: that pull's notes do not tell what the cloud has of it.
 */
function buildRequest(
  { host }: SyncContext,
  { manifest, notes, changedKeys }: NonNullable<PullStart['last']>,
  values: SyncedValues,
): SyncPullRequest {
  const { pendingKeys } = manifest;
  const hashes = pruneHashes(manifest.hashes, [...changedKeys, ...pendingKeys]);
  const cards = [BOARD_KEY, BOARD_RECOVERY_KEY].flatMap((key) =>
    readStored<readonly BoardItem[]>(key, values[key as SyncedStorageKey] ?? [], []),
  );
  const cache = parseStoredJson(LINKS_KEY, host.storage.getItem(LINKS_KEY));
  const isBoardPending =
    pendingKeys.includes(BOARD_KEY) || pendingKeys.includes(BOARD_RECOVERY_KEY);
  const localIds =
    !isBoardPending && notes.boardDetails && manifest.boardDetails
      ? findLocalBoardIds(notes.boardDetails, manifest.boardDetails)
      : null;
  return {
    hashes,
    repair_ids: findRepairIds(hashes, cards, cache),
    force_board: !localIds,
    local_ids: localIds ?? [],
    item_ids: findLocalItemIds(notes, manifest),
  };
}

export const LINKS_KEY = 'nefo-link-metadata';

function readNews(result: SyncPullResult, request: SyncPullRequest): News {
  const { updated_at: version, full, partial, _checkpoint: checkpoint } = result;
  const data: unknown = typeof result.data === 'string' ? JSON.parse(result.data) : result.data;
  const hashes = applyDeltaHashes(result, request.hashes);
  if (!result.exists || !isRecord(data) || !hashes || !version) {
    throw new Error('invalid_sync_answer');
  }
  const isPartial = full === false && request.hashes !== null;
  const partialKeys = isPartial && Array.isArray(partial) ? partial : [];
  return { data, version, hashes, checkpoint, request, isPartial, partialKeys };
}

/** The cloud says what it has of each task, and the board is asked for by itself. */
function isUnanswered(key: SyncedStorageKey, { data, hashes }: News): boolean {
  if (key in data || key === 'nefo-sync-meta' || BOARD_KEYS.includes(key)) return false;
  return !(TASK_LIST_SYNC_KEYS.some((list) => list === key) && hashes.__items_v2?.[key]);
}
