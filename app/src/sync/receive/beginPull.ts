import { SYNCED_STORAGE_KEYS, type SyncedStorageKey } from '../../storage/syncKeys';
import { noteTexts, type TextNotes } from '../known/noteTexts';
import { readSyncedRawValues, type SyncedTexts } from '../known/readSynced';
import type { HashText } from '../known/syncHashes';
import type { SyncContext } from '../known/syncTypes';
import type { SyncDeltaManifest } from '../known/wireRecords';
import { createTextParser, type TextParser } from './createTextParser';
import { readLastPull } from './lastPull';

/** What this device has stored and knows of the cloud when a pull begins. */
export type PullStart = {
  texts: SyncedTexts;
  parseTexts: TextParser;
  hashText: HashText;
  /** What was known after the last pull, and what has changed here since. */
  last: { manifest: SyncDeltaManifest; notes: TextNotes; changedKeys: SyncedStorageKey[] } | null;
};

export async function beginPull(context: SyncContext): Promise<PullStart> {
  const start = {
    texts: readSyncedRawValues(context.host.storage),
    parseTexts: createTextParser(),
    hashText: rememberHashes(context.hashText),
  };
  const manifest = await readLastPull(context);
  const notes =
    manifest && (await noteTexts(start.texts, manifest, start.parseTexts, start.hashText));
  if (!manifest || !notes) return { ...start, last: null };
  const changedKeys = SYNCED_STORAGE_KEYS.filter(
    (key) => notes.localHashes?.[key] !== manifest.localHashes?.[key],
  );
  return { ...start, last: { manifest, notes, changedKeys } };
}

/** Most of the long texts are the same after a pull. */
function rememberHashes(hashText: HashText): HashText {
  const hashes = new Map<string, Promise<string | null>>();
  return (text) => {
    const known = hashes.get(text);
    if (known) return known;
    const hash = hashText(text);
    hashes.set(text, hash);
    return hash;
  };
}
