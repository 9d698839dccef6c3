import { SYNCED_STORAGE_KEYS, type SyncedStorageKey } from '../../storage/syncKeys';
import { DELETED_IDS_KEY } from '../../storage/tombstones';
import { BOARD_KEY, BOARD_RECOVERY_KEY } from '../../utils/boardSync';
import type { TextParser } from '../receive/createTextParser';
import { type SyncedTexts, textOf } from './readSynced';
import {
  computeBoardDetails,
  computeItemHashes,
  type HashText,
  hashSyncedValues,
} from './syncHashes';
import type { SyncDeltaManifest } from './wireRecords';

/** Hashes by which a device later finds out which of its texts have changed. */
export type TextNotes = Pick<
  SyncDeltaManifest,
  'localHashes' | 'localItems' | 'boardDetails' | 'boardSignature'
>;

/** The keys that decide which cards are shown. */
export const BOARD_KEYS: readonly SyncedStorageKey[] = [
  BOARD_KEY,
  BOARD_RECOVERY_KEY,
  DELETED_IDS_KEY,
];

/** Null where the browser has no digest. Of texts that are the same as in the former notes, these hold. */
export async function noteTexts(
  texts: SyncedTexts,
  former: TextNotes | null,
  parseTexts: TextParser,
  hashText: HashText,
): Promise<TextNotes | null> {
  const localHashes = await hashSyncedValues(texts, hashText);
  if (!localHashes) return null;
  const unchangedKeys = former?.localItems
    ? SYNCED_STORAGE_KEYS.filter((key) => former.localHashes?.[key] === localHashes[key])
    : [];
  const changedKeys = SYNCED_STORAGE_KEYS.filter((key) => !unchangedKeys.includes(key));

  const localItems = await computeItemHashes(
    parseTexts(texts, changedKeys),
    { previous: former?.localItems ?? {}, unchangedKeys },
    hashText,
  );
  const snapshot = JSON.stringify(BOARD_KEYS.map((key) => textOf(texts, key)));
  const isSameBoard = !BOARD_KEYS.some((key) => changedKeys.includes(key));
  const boardDetails =
    (isSameBoard && former?.boardDetails) || (await computeBoardDetails(snapshot, hashText));
  return {
    localHashes,
    localItems,
    boardDetails,
    boardSignature: boardDetails?.signature ?? null,
  };
}
