/*
 * Moves the chosen entries of a list to the trash. In the trash itself, only the first index given
 * is deleted, for good.
 */
import { TRASH_KEY } from '../../../storage/trash';
import { moveEntriesToTrash } from './moveEntriesToTrash';
import { deleteTrashEntryPermanently } from './trashOperations';

/** The indexes are places in the stored list. */
export async function deleteInspectedEntries(key: string, indexes: readonly number[]) {
  const [first] = indexes;
  if (key !== TRASH_KEY) moveEntriesToTrash(key, indexes);
  else if (first !== undefined) deleteTrashEntryPermanently(first);
}
