/*
 * Moves one entry, found by its id, from its list to the trash. Cards of the board take a path of
 * their own; other lists are handled here in a fixed order: trash, tombstones, list, announcement.
 * A missing list or entry and a failed move are told by an alert.
 */
import { i18n } from '../../../services/i18n';
import { setStoredItems } from '../../../storage/board/storedItems';
import { trashBoardItems } from '../../../storage/board/trashBoardItems';
import { announceText, readText } from '../../../storage/storedText';
import { addTombstones, getIds } from '../../../storage/tombstones';
import { moveToTrash, TRASH_KEY } from '../../../storage/trash';
import { writeStorageList } from '../../../storage/writeStorageList';
import { BOARD_KEY } from '../../../utils/boardSync';
import { readInspectedEntries } from './readInspectedEntries';

export function moveEntryToTrash(key: string, id: string) {
  if (readText(key) === null) return alert(i18n.t('data.errors.sourceNotFound'));
  const entries = readInspectedEntries(key);
  const moved = entries.find((entry) => entry.id === id);
  if (!moved) return alert(i18n.t('data.errors.itemsNotFound'));
  const ids = getIds([moved.record]);
  if (key === BOARD_KEY) {
    // It stamps the board for the other devices, and tells the user itself when that fails.
    trashBoardItems({ ids, setItems: setStoredItems });
    return;
  }
  try {
    // The trash comes first. If it doesn't take the record, the error leaves the list untouched.
    if (!moveToTrash([moved.record], key)) throw new Error('Failed to move items to trash');
    addTombstones(key, ids);
    // Compared by identity, so another entry with the same id stays.
    const others = entries.filter((entry) => entry !== moved);
    writeStorageList(
      key,
      others.map(({ record }) => record),
    );
    // Announced last, when both the trash and the list are written.
    announceText(TRASH_KEY);
  } catch (error) {
    console.error('Move to trash failed', error);
    const reason = error instanceof Error ? error.message : String(error);
    alert(i18n.t('data.errors.moveToTrashFailed', { error: reason }));
  }
}
