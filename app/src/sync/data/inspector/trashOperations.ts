import type { TrashEntry } from '../../../records/card/boardItem';
import { i18n } from '../../../services/i18n';
import { purgeBoardRecoveryForTrash } from '../../../storage/board/purgeBoardRecoveryForTrash';
import { restoreBoardItemFromTrash } from '../../../storage/board/restoreBoardItemFromTrash';
import { isCardEntry } from '../../../storage/board/trashedCards';
import { createJournal } from '../../../storage/createJournal';
import { parseOr, readText } from '../../../storage/storedText';
import { removeTombstones } from '../../../storage/tombstones';
import { TRASH_KEY } from '../../../storage/trash';
import { writeStorageList } from '../../../storage/writeStorageList';
import { idEquals } from '../../../utils/taskIdentity';
import { deleteCloudImages } from './deleteCloudImages';
import { readInspectedEntries } from './readInspectedEntries';

export function emptyTrash() {
  const entries = readInspectedEntries(TRASH_KEY).map(({ record }) => record as TrashEntry);
  deleteForGood(entries, []);
}

export function deleteTrashEntryPermanently(id: string) {
  const { entry, others } = findInTrash(id);
  if (entry) deleteForGood([entry], others);
}

/** Puts a record back to where it came from. */
export function restoreTrashEntry(id: string) {
  const { entry, others } = findInTrash(id);
  if (!entry) return;
  try {
    const isRestored = isCardEntry(entry)
      ? restoreBoardItemFromTrash(entry.content.id)
      : replaceTrash(others, () => restoreRecord(entry));
    if (!isRestored) throw new Error(`Could not store ${entry.sourceKey}`);
  } catch (error) {
    console.error('Restore failed', error);
    alert(i18n.t('data.errors.restoreFailed'));
  }
}

function findInTrash(id: string) {
  const entries = readInspectedEntries(TRASH_KEY);
  const found = entries.find((entry) => entry.id === id);
  const others = entries.filter((entry) => entry !== found).map(({ record }) => record);
  return { entry: found?.record as TrashEntry | undefined, others };
}

function deleteForGood(entries: readonly TrashEntry[], others: readonly unknown[]) {
  const isDeleted = replaceTrash(others, () => purgeBoardRecoveryForTrash(entries));
  if (isDeleted) deleteCloudImages(entries.map(({ content }) => content));
}

/** The shorter trash is stored first: what has to follow may need the room. */
function replaceTrash(entries: readonly unknown[], follow: () => boolean): boolean {
  const journal = createJournal();
  let isDone = false;
  try {
    journal.write(TRASH_KEY, entries);
    isDone = follow();
    return isDone;
  } finally {
    if (isDone) journal.announce();
    else journal.takeBack();
  }
}

function restoreRecord({ sourceKey, content }: TrashEntry): boolean {
  // Whoever moved the record here did not say where it came from.
  if (!sourceKey?.startsWith('nefo-')) return false;
  const list = [parseOr<unknown>(readText(sourceKey), null) ?? []].flat();
  const id = (content as { id?: string | number } | null)?.id;
  if (id == null) {
    writeStorageList(sourceKey, [...list, content]);
    return true;
  }
  // Another device may still know it as deleted, so it has to be newer than that.
  const renew = (record: unknown) => ({ ...Object(record), updatedAt: new Date().toISOString() });
  const isSame = (record: unknown) => idEquals(Object(record).id, id);
  writeStorageList(
    sourceKey,
    list.some(isSame)
      ? list.map((record) => (isSame(record) ? renew(record) : record))
      : [...list, renew(content)],
  );
  removeTombstones(sourceKey, [id]);
  return true;
}
