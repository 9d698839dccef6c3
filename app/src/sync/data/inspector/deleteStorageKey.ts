import { writeText } from '../../../storage/storedText';
import { addTombstones, getIds } from '../../../storage/tombstones';
import { TRASH_KEY } from '../../../storage/trash';
import { deleteCloudImages } from './deleteCloudImages';
import { readInspectedEntries } from './readInspectedEntries';
import { emptyTrash } from './trashOperations';

/** Deletes all that is stored under a key, without a way back. */
export function deleteStorageKey(key: string) {
  if (key === TRASH_KEY) return emptyTrash();
  const records = readInspectedEntries(key).map(({ record }) => record);
  // Whoever makes room may have none left to remember what is gone, so the list goes first.
  writeText(key, null);
  addTombstones(key, getIds(records));
  deleteCloudImages(records);
}
