/*
 * Takes stock of this device before a pull: its texts, a parser and a hash function for them, and
 * which keys have changed since the last pull. That comparison needs a complete manifest that fits
 * the stored version, and hashes of the local texts. If one of these is lacking, `last` is null
 * and the pull starts without earlier knowledge.
 */
import { SYNCED_STORAGE_KEYS, type SyncedStorageKey } from '../../storage/syncKeys';
import { isRecord } from '../../utils/isRecord';
import { createTextParser, type TextParser } from './createTextParser';
import { noteTexts, type TextNotes } from './noteTexts';
import { readDeltaManifest, readSyncedRawValues, type SyncedTexts } from './readSynced';
import type { SyncContext } from './syncEngine';
import type { HashText } from './syncHashes';
import type { SyncDeltaManifest } from './wireRecords';

/** This device when a pull begins. */
export type PullStart = {
  texts: SyncedTexts;
  parseTexts: TextParser;
  hashText: HashText;
  /** What was known after the last pull, and what has changed here since. */
  last: { manifest: SyncDeltaManifest; notes: TextNotes; changedKeys: SyncedStorageKey[] } | null;
};

export async function beginPull({ host, ...context }: SyncContext): Promise<PullStart> {
  const { storage, userId } = host;
  const start = {
    texts: readSyncedRawValues(storage),
    parseTexts: createTextParser(),
    hashText: rememberHashes(context.hashText),
  };
  const manifest = readDeltaManifest(storage, userId);
  const version = storage.getItem('nefo-sync-remote-updated-at');
  if (!manifest || manifest.updatedAt !== version || !isComplete(manifest)) {
    return { ...start, last: null };
  }
  const notes = await noteTexts(start.texts, manifest, start.parseTexts, start.hashText);
  if (!notes?.localHashes) return { ...start, last: null };
  const { localHashes } = notes;
  // A key without a hash on both sides counts as unchanged; one with a hash on one side only has
  // changed.
  const changedKeys = SYNCED_STORAGE_KEYS.filter(
    (key) => localHashes[key] !== manifest.localHashes?.[key],
  );
  return { ...start, last: { manifest, notes, changedKeys } };
}

/** An import may bring one along that is damaged. */
function isComplete({
  hashes,
  localHashes,
  localItems,
  pendingKeys,
  boardDetails,
}: SyncDeltaManifest) {
  // A manifest without board details passes as if they were empty, but details that lack one of
  // the three parts do not.
  const { items, recoveryItems, order } = boardDetails ?? {
    items: {},
    recoveryItems: {},
    order: [],
  };
  return (
    [hashes, localHashes, localItems, items, recoveryItems].every(isRecord) &&
    [pendingKeys, order].every(Array.isArray)
  );
}

/** Most of the long texts are the same after a pull. */
function rememberHashes(hashText: HashText): HashText {
  // Holds promises rather than results, so a text asked for again while its hash is still being
  // computed shares the same work. Each pull starts with an empty map.
  const hashes = new Map<string, Promise<string | null>>();
  return (text) => {
    const known = hashes.get(text);
    if (known) return known;
    const hash = hashText(text);
    hashes.set(text, hash);
    return hash;
  };
}
