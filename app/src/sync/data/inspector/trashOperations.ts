import type { TrashEntry } from '../../../records/card/boardItem';
import { readStored } from '../../../records/read/readStored';
import { getItemCreatedAt } from '../../../records/task/creationTime';
import type { Task } from '../../../records/task/task';
import { i18n } from '../../../services/i18n';
import { purgeBoardRecoveryForTrash } from '../../../storage/board/purgeBoardRecoveryForTrash';
import { restoreBoardItemFromTrash } from '../../../storage/board/restoreBoardItemFromTrash';
import { isCardEntry } from '../../../storage/board/trashedCards';
import { createJournal } from '../../../storage/createJournal';
import { parseOr, readText } from '../../../storage/storedText';
import { removeTombstones, stampChange } from '../../../storage/tombstones';
import { TRASH_KEY } from '../../../storage/trash';
import { writeStorageList } from '../../../storage/writeStorageList';
import { taskIdentityKeys } from '../../../utils/taskIdentity';
import { toTime } from '../../../utils/toTime';
import { TASK_LIST_SYNC_KEYS } from '../../merge/taskListKeys';
import { collectCloudImagePaths, deleteCloudImages } from './deleteCloudImages';

export function emptyTrash() {
  deleteForGood(readEntries(), []);
}

/** The index is a place in the stored trash. */
export function deleteTrashEntryPermanently(index: number) {
  const entries = readEntries();
  if (index in entries) deleteForGood(entries.slice(index, index + 1), entries.toSpliced(index, 1));
}

/** Puts a record back to where it came from. The index is a place in the stored trash. */
export function restoreTrashEntry(index: number) {
  const entries = readEntries();
  if (!(index in entries)) return;
  const [entry] = readStored<readonly TrashEntry[]>(TRASH_KEY, [entries[index]], []);
  try {
    const isRestored =
      entry && isCardEntry(entry)
        ? restoreBoardItemFromTrash(entry.content.id, entry.content)
        : replaceTrash(entries.toSpliced(index, 1), () => restoreRecord(entry));
    if (!isRestored) throw new Error(`Could not store ${entry?.sourceKey}`);
  } catch (error) {
    console.error('Restore failed', error);
    alert(i18n.t('data.errors.restoreFailed'));
  }
}

/** All entries of the trash, also those that no screen can read. */
function readEntries(): readonly unknown[] {
  const trash = parseOr<unknown>(readText(TRASH_KEY), null);
  return Array.isArray(trash) ? trash : [];
}

function deleteForGood(entries: readonly unknown[], others: readonly unknown[]) {
  const readable = readStored<readonly TrashEntry[]>(TRASH_KEY, entries, []);
  const isDeleted = replaceTrash(others, () => purgeBoardRecoveryForTrash(readable));
  if (isDeleted) deleteCloudImages(collectCloudImagePaths(entries, { fromTrash: true }));
}

/** Stores the shorter trash before `follow` runs, which may need the room. If that fails, the trash is put back. */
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

function restoreRecord({ sourceKey, content }: Partial<TrashEntry> = {}): boolean {
  // For some records, the trash doesn't know the list that they came from.
  if (!sourceKey?.startsWith('nefo-')) return false;
  const record = Object(content) as Task;
  if (record.id == null) {
    writeStorageList(sourceKey, [...readRecords(sourceKey), content]);
    return true;
  }
  const ids = taskIdentityKeys(record);
  const isSame = (other: unknown) =>
    taskIdentityKeys(Object(other)).some((id) => ids.includes(id)) &&
    // Older versions gave the same id to several tasks.
    toTime(getItemCreatedAt(Object(other))) === toTime(getItemCreatedAt(record));
  // Meanwhile, another device or a backup may have brought a task back into another list.
  const isTask = TASK_LIST_SYNC_KEYS.some((key) => key === sourceKey);
  const places = isTask ? [sourceKey, ...TASK_LIST_SYNC_KEYS] : [sourceKey];
  const present = places.find((key) => readRecords(key).some(isSame));
  const key = present ?? sourceKey;
  // Dates the record later than its deletion, which other devices may still know.
  const renew = (record: unknown) => ({
    ...Object(record),
    updatedAt: stampChange(key, Object(record)),
  });
  const list = readRecords(key);
  writeStorageList(
    key,
    present
      ? list.map((record) => (isSame(record) ? renew(record) : record))
      : [...list, renew(record)],
  );
  removeTombstones(key, [record.id]);
  return true;
}

/** What is no list counts as the only record of one. */
const readRecords = (key: string): readonly unknown[] =>
  [readStored<unknown>(key, parseOr(readText(key), null) ?? [], [])].flat();
