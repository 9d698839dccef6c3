import { isRecord } from '../../utils/isRecord';
import type { TextNotes } from '../known/noteTexts';
import { readDeltaManifest, storeDeltaManifest } from '../known/readSynced';
import type { SyncContext } from '../known/syncTypes';
import type { SyncDeltaManifest } from '../known/wireRecords';
import { isSameValue } from '../merge/canonicalJson';
import { getNotesKey } from './createSyncDownloader';
import type { News } from './downloadNews';

type Context = Pick<SyncContext, 'host' | 'checkpoints'>;

/** Null where nothing is known of the version that is here. */
export async function readLastPull(context: Context): Promise<SyncDeltaManifest | null> {
  const { storage, userId } = context.host;
  const manifest = readDeltaManifest(storage, userId);
  const { updatedAt, hashes, localHashes, pendingKeys } = manifest ?? {};
  const isUsable =
    updatedAt === storage.getItem('nefo-sync-remote-updated-at') &&
    // An import may have brought along a damaged one.
    isRecord(hashes) &&
    isRecord(localHashes) &&
    Array.isArray(pendingKeys);
  if (!manifest || !isUsable) return null;
  const notes = await context.checkpoints.get(getNotesKey(userId)).catch(() => null);
  const isOfThis = isRecord(notes) && isSameValue(notes.localHashes, localHashes);
  return isOfThis ? { ...manifest, ...notes } : manifest;
}

/** Page storage has no room for the notes of thousands of records. Without them, whole lists are asked for. */
export async function keepLastPull(
  { host, checkpoints, dirtyKeysRef }: Context & Pick<SyncContext, 'dirtyKeysRef'>,
  { version, hashes }: News,
  notes: TextNotes | null,
) {
  const { storage, userId } = host;
  if (!notes) return storage.removeItem('nefo-sync-delta-manifest');
  await checkpoints.set(getNotesKey(userId), notes).catch(() => {});
  storeDeltaManifest(storage, {
    userId,
    updatedAt: version,
    hashes,
    ...notes,
    localItems: null,
    boardDetails: null,
    pendingKeys: [...dirtyKeysRef.current],
  });
}
