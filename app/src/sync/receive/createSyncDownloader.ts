import { isRecord } from '../../utils/isRecord';
import { EVERYTHING } from '../known/pullRequest';
import { sha256Hex } from '../known/syncHashes';
import type { SyncPullRequest, SyncPullResult } from '../known/wireRecords';
import type { SyncedValues } from '../merge/buildMergePlan';
import { canonicalJson } from '../merge/canonicalJson';
import { collectKnownStrings, type KnownStrings, restoreStrings } from './compactStrings';
import { createRefusal } from './createRefusal';
import { createSyncCheckpointStore } from './createSyncCheckpointStore';

type Answer<Data = unknown> = { data: Data | null; error: unknown };
type Ask<Given> = (given: Given) => PromiseLike<Answer>;

type DownloadOptions = {
  /** Calls `pull_sync_page`. */
  rpc: Ask<{ p_request: SyncPullRequest; p_transfer: string | null; p_offset: number }>;
  /**
   * Calls `check_sync`, to learn whether a complete download that was never merged is still up to date.
   * Without it, everything is downloaded again.
   */
  checkSync?: Ask<{ p_last_pulled_at: string }>;
  /** Whether the download still belongs to the signed-in user. */
  isCurrent?: () => boolean | Promise<boolean>;
  /** Lists of this device, whose long texts need not be downloaded again. */
  knownData?: SyncedValues;
};

/** An interrupted download, which the next attempt continues. */
type SyncCheckpoint = {
  /** The hash of the request that the download answers. */
  fingerprint: string;
  transfer: string | null;
  offset: number;
  chunks: readonly string[];
  checksum?: string;
  knownStrings: KnownStrings;
  wireRequest: SyncPullRequest;
  complete: boolean;
  /** The answer, if it was short enough to come in one piece. */
  result?: unknown;
};

/** Downloads page by page, and goes on where the last attempt was cut. */
export function createSyncDownloader({
  store = createSyncCheckpointStore(),
  hashText = sha256Hex,
  compact = true,
} = {}) {
  const getKey = (userId: string) => (compact ? `compact-v2:${userId}` : userId);

  return {
    /** Answers a failure as `error`, and never throws. */
    async load(
      userId: string,
      request: SyncPullRequest,
      options: DownloadOptions,
    ): Promise<Answer<SyncPullResult>> {
      try {
        return await download(userId, request, options);
      } catch (error) {
        return { data: null, error };
      }
    },

    /** Forgets a download once it is merged. */
    async acknowledge(userId: string, fingerprint: string | undefined) {
      const checkpoint = await store.get(getKey(userId));
      if (isRecord(checkpoint) && checkpoint.complete && checkpoint.fingerprint === fingerprint) {
        await store.delete(getKey(userId));
      }
    },

    async clear(userId: string) {
      const keys = [`compact-v2:${userId}`, ...getFormerKeys(userId), getNotesKey(userId)];
      for (const key of keys) await store.delete(key);
    },
  };

  async function download(
    userId: string,
    request: SyncPullRequest,
    { rpc, checkSync, isCurrent = () => true, knownData = {} }: DownloadOptions,
  ): Promise<Answer<SyncPullResult>> {
    const key = getKey(userId);
    const base = toBaseRequest(request);
    const text = canonicalJson(base);
    const fingerprint = (await hashText(text)) ?? text;
    const assertCurrent = async () => {
      if (!(await isCurrent())) throw new Error('account_changed');
    };

    let checkpoint = await findCheckpoint(userId, base, fingerprint, assertCurrent);
    if (checkpoint?.complete) {
      await assertCurrent();
      const result = await decode(key, checkpoint);
      // Other devices may have sent changes since, which the next patch from here would undo.
      const version = result.updated_at;
      const answer = version ? await checkSync?.({ p_last_pulled_at: version }) : undefined;
      if (answer?.error) return { ...answer, data: null };
      await assertCurrent();
      const isLatest = isRecord(answer?.data) && answer.data.has_new_data === false;
      if (isLatest) return { data: result, error: null };
      checkpoint = null;
    }

    checkpoint ??= await createCheckpoint(base, fingerprint, knownData);
    await store.set(key, checkpoint);
    while (!checkpoint.complete) {
      await assertCurrent();
      const { wireRequest, transfer, offset } = checkpoint;
      const answer = await rpc({ p_request: wireRequest, p_transfer: transfer, p_offset: offset });
      const refusal = answer.error || (isRecord(answer.data) && answer.data.code && answer.data);
      if (refusal) {
        if (isTransferLost(refusal)) await store.delete(key);
        return { ...answer, data: null, error: refusal };
      }
      await assertCurrent();
      checkpoint = addPage(checkpoint, answer.data);
      await store.set(key, checkpoint);
    }
    return { data: await decode(key, checkpoint), error: null };
  }

  async function findCheckpoint(
    userId: string,
    base: SyncPullRequest,
    fingerprint: string,
    assertCurrent: () => Promise<void>,
  ): Promise<SyncCheckpoint | null> {
    const read = async (key: string) => {
      const stored = await store.get(key);
      return isRecord(stored) && Array.isArray(stored.chunks)
        ? ({ knownStrings: {}, wireRequest: base, ...stored } as SyncCheckpoint)
        : null;
    };
    const checkpoint = await read(getKey(userId));
    if (checkpoint) return checkpoint.fingerprint === fingerprint ? checkpoint : null;

    for (const key of compact ? getFormerKeys(userId) : []) {
      const former = await read(key);
      if (former?.fingerprint !== fingerprint) continue;
      await assertCurrent();
      await store.set(getKey(userId), former);
      await store.delete(key);
      return former;
    }
    return null;
  }

  async function createCheckpoint(
    base: SyncPullRequest,
    fingerprint: string,
    knownData: SyncedValues,
  ): Promise<SyncCheckpoint> {
    const knownStrings =
      compact && base.hashes ? await collectKnownStrings(knownData, hashText) : {};
    const wireRequest: SyncPullRequest = compact
      ? {
          ...base,
          transport: 'compact-v1',
          thought_refs: true,
          known_strings: Object.keys(knownStrings).sort(),
        }
      : base;
    const start = { transfer: null, offset: 0, chunks: [], complete: false };
    return { fingerprint, ...start, knownStrings, wireRequest };
  }

  /** Reads a complete download, or deletes it if it turns out to be damaged. */
  async function decode(key: string, checkpoint: SyncCheckpoint): Promise<SyncPullResult> {
    try {
      const { string_refs, ...result } = await readResult(checkpoint);
      if (string_refs) {
        await restoreStrings(result.data, string_refs, checkpoint.knownStrings, hashText);
      }
      return { ...result, _checkpoint: checkpoint.fingerprint };
    } catch (error) {
      await store.delete(key);
      throw error;
    }
  }

  async function readResult({ result, chunks, checksum }: SyncCheckpoint): Promise<SyncPullResult> {
    if (result) return structuredClone(result) as SyncPullResult;
    const text = chunks.join('');
    const hash = await hashText(text);
    if (hash !== null && hash !== checksum) throw createRefusal('invalid_sync_checksum');
    return JSON.parse(text);
  }
}

/** The key, among the downloads, for notes of what this device held after the last one. */
export const getNotesKey = (userId: string) => `notes:${userId}`;

/** The keys of former versions, whose downloads are continued as well. */
const getFormerKeys = (userId: string) => [`compact-v1:${userId}`, userId];

/** Makes all requests for everything equal, so that the next one continues the download of the last. */
function toBaseRequest(request: SyncPullRequest): SyncPullRequest {
  const { hashes, repair_ids, force_board, local_ids, item_ids } = request;
  return hashes ? { hashes, repair_ids, force_board, local_ids, item_ids } : EVERYTHING;
}

/** Whether the backend can't continue this download, so that the next attempt starts from the first page. */
export const isTransferLost = (refusal: unknown) =>
  ['sync_transfer_expired', 'sync_transfer_mismatch'].includes(
    String((refusal as { message?: unknown } | null)?.message),
  );

function addPage(checkpoint: SyncCheckpoint, page: unknown): SyncCheckpoint {
  const { offset, transfer, checksum, chunks } = checkpoint;
  if (!isRecord(page)) throw createRefusal('invalid_sync_page');
  if (offset === 0 && isRecord(page.result) && page.complete === true) {
    return { ...checkpoint, complete: true, result: page.result };
  }
  const { chunk, next } = page;
  const isNext =
    chunk &&
    typeof chunk === 'string' &&
    page.offset === offset &&
    Number.isSafeInteger(next) &&
    Number(next) > offset &&
    page.transfer &&
    page.checksum &&
    (!transfer || (page.transfer === transfer && page.checksum === checksum));
  if (!isNext) throw createRefusal('invalid_sync_page');
  return {
    ...checkpoint,
    transfer: String(page.transfer),
    checksum: String(page.checksum),
    offset: Number(next),
    chunks: [...chunks, chunk],
    complete: page.complete === true,
  };
}
