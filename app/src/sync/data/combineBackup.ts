import {
  changeNotes,
  type DesktopNote,
  NOTES_KEY,
  readDesktopNotes,
  recoverChanges,
} from '../../records/notes/desktopNotes';
import { toStoredEntries } from '../../records/read/readList';
import { stringifyEntry, stringifyList } from '../../records/stringifyList';
import type { ImportMode } from '../../storage/backup';
import { isCopyOfDrafts } from '../../storage/draftCopies';
import { isMadeByUser } from '../../storage/isMadeByUser';
import type { Texts } from '../../storage/replaceTexts';
import { parseOr } from '../../storage/storedText';
import { isSyncedKey, SYNCED_STORAGE_KEYS, type SyncedStorageKey } from '../../storage/syncKeys';
import { DELETED_IDS_KEY, parseTombstones } from '../../storage/tombstones';
import { TRASH_KEY } from '../../storage/trash';
import { withNewTime } from '../../storage/userChanges';
import type { SyncedValues } from '../merge/buildMergePlan';
import { isSameValue } from '../merge/canonicalJson';
import { mergeSyncedValues } from '../merge/mergeSyncedValues';
import { mergeTombstones } from '../merge/mergeTombstones';
import { writeTrash } from '../receive/mergeNews';
import { createRestorer } from './createRestorer';

const META_KEY = 'nefo-sync-meta';

/**
 * Returns the texts to store when a backup is imported. Records that it brings back are dated now, so that no other
 * device of the account removes them again. A device on which nobody has changed anything takes the backup as it is.
 */
export function combineBackup(backup: Texts, here: Texts, mode: ImportMode, now: number): Texts {
  const [ours, theirs] = [parseTexts(here), parseTexts(backup)];
  const isNew =
    !Object.keys(Object(ours.get(META_KEY))).length &&
    ![...ours].some(([key, value]) => isMadeByUser(key, value));
  if (isNew) return backup;

  const known: SyncedValues = Object.fromEntries(ours);
  const restore = createRestorer(known, mode, now);
  const restored = RESTORED_KEYS.filter((key) => theirs.has(key)).map(
    (key) => [key, restore(key, theirs.get(key))] as const,
  );
  if (mode === 'overwrite') return replaceWith(backup, here, new Map(restored), known, now);

  const texts = new Map(backup);
  for (const [key, value] of theirs) {
    // The page has gone on writing since.
    if (isCopyOfDrafts(key) && here.has(key)) texts.delete(key);
    else if (!isSyncedKey(key)) texts.set(key, mergeOther(key, ours.get(key), value, backup));
  }
  // Records that were deleted on the backup's device stay on this one.
  texts.delete(DELETED_IDS_KEY);
  const changed = Object(theirs.get(META_KEY));
  const times = restored.map(([key]) => [key, changed[key]]);
  const merged = mergeSyncedValues(known, {
    ...Object.fromEntries(restored),
    [META_KEY]: Object.fromEntries(times),
  });
  for (const [key, value] of Object.entries(merged)) {
    const stored = Array.isArray(value) ? toStoredEntries(value) : value;
    const isKnown = isSameValue(stored ?? null, ours.get(key) ?? null);
    texts.set(key, isKnown ? (here.get(key) ?? null) : stringifyList(stored));
  }
  return texts.set(
    TRASH_KEY,
    writeTrash(texts.get(TRASH_KEY) ?? here.get(TRASH_KEY) ?? null, merged),
  );
}

const RESTORED_KEYS = SYNCED_STORAGE_KEYS.filter(
  (key) => key !== META_KEY && key !== DELETED_IDS_KEY,
);

/** Leaves out damaged texts, which are stored as they are. */
function parseTexts(texts: Texts): ReadonlyMap<string, unknown> {
  const values = [...texts].map(([key, text]) => [key, parseOr<unknown>(text, null)] as const);
  return new Map(values.filter(([, value]) => value !== null));
}

/** Dates every value that differs as changed now, and keeps all deletions that this device knows of. */
function replaceWith(
  backup: Texts,
  here: Texts,
  restored: ReadonlyMap<SyncedStorageKey, unknown>,
  known: SyncedValues,
  now: number,
): Texts {
  const texts = new Map(backup);
  let times = here.get(META_KEY) ?? null;
  for (const [key, value] of restored) {
    if (isSameValue(value, known[key])) continue;
    times = withNewTime(times, key, now);
    texts.set(key, stringifyList(value));
  }
  const [marks, others] = [here, backup].map((all) =>
    parseTombstones(all.get(DELETED_IDS_KEY) ?? null),
  );
  return texts
    .set(META_KEY, times)
    .set(DELETED_IDS_KEY, stringifyList(mergeTombstones(marks, others)));
}

/** For keys that are not synced: joins lists, and takes everything else from the backup. */
function mergeOther(key: string, ours: unknown, theirs: unknown, backup: Texts): string | null {
  if (!Array.isArray(ours) || !Array.isArray(theirs)) return backup.get(key) ?? null;
  if (key === NOTES_KEY) return JSON.stringify(mergeNotes(ours, theirs));
  const known = new Set(ours.map(stringifyEntry));
  return stringifyList([...ours, ...theirs.filter((entry) => !known.has(stringifyEntry(entry)))]);
}

/** If a note has different texts here and in the backup, it gets both. */
function mergeNotes(ours: unknown, theirs: unknown): readonly DesktopNote[] {
  const notes = readDesktopNotes(ours);
  const written = readDesktopNotes(theirs).flatMap((note, slot) =>
    note.text && !notes[slot]?.text.includes(note.text) ? [[slot, note]] : [],
  );
  const basis = readDesktopNotes([]);
  return changeNotes(notes, recoverChanges(notes, { changes: Object.fromEntries(written), basis }));
}
