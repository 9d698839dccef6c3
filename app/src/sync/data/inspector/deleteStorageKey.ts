import { rememberDeletion } from '../../../storage/rememberDeletion';
import { parseOr, readText, writeText } from '../../../storage/storedText';
import { TRASH_KEY } from '../../../storage/trash';
import { collectCloudImagePaths, deleteCloudImages } from './deleteCloudImages';
import { emptyTrash } from './trashOperations';

/** Deletes all that is stored under a key, without a way back. */
export async function deleteStorageKey(key: string) {
  if (key === TRASH_KEY) return emptyTrash();
  const stored = parseOr<unknown>(readText(key), null);
  // Removed first, since on a full storage the note of the deletion needs the room.
  writeText(key, null);
  rememberDeletion(key, stored);
  await deleteCloudImages(collectCloudImagePaths(Array.isArray(stored) ? stored : []));
}
