import { parseOr, readText, writeText } from '../../../storage/storedText';
import { addTombstones, getIds } from '../../../storage/tombstones';
import { TRASH_KEY } from '../../../storage/trash';
import { collectCloudImagePaths, deleteCloudImages } from './deleteCloudImages';
import { emptyTrash } from './trashOperations';

/** Deletes all that is stored under a key, without a way back. */
export async function deleteStorageKey(key: string) {
  if (key === TRASH_KEY) return emptyTrash();
  const stored = parseOr<unknown>(readText(key), null);
  // Whoever makes room may have none left to remember what is gone, so the list goes first.
  writeText(key, null);
  addTombstones(key, getIds(stored));
  await deleteCloudImages(collectCloudImagePaths(Array.isArray(stored) ? stored : []));
}
