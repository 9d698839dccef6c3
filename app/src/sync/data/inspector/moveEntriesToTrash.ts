import { readCards } from '../../../records/card/readCard';
import { stringifyList } from '../../../records/stringifyList';
import { i18n } from '../../../services/i18n';
import { setStoredItems } from '../../../storage/board/storedItems';
import { trashBoardItems } from '../../../storage/board/trashBoardItems';
import { createJournal } from '../../../storage/createJournal';
import { hasRoom } from '../../../storage/hasRoom';
import { announceText, parseOr, readText, writeText } from '../../../storage/storedText';
import { getIds } from '../../../storage/tombstones';
import { moveToTrash, TRASH_KEY } from '../../../storage/trash';
import { BOARD_KEY } from '../../../utils/boardSync';
import { rememberDeletion } from './rememberDeletion';

/** What the trash needs for an entry beside the entry itself. */
const ENTRY_ROOM = 500;

/** The indexes are places in the stored list. */
export function moveEntriesToTrash(key: string, indexes: readonly number[]) {
  const text = readText(key);
  if (text === null) return alert(i18n.t('data.errors.sourceNotFound'));
  const list = parseOr<unknown>(text, null);
  if (!Array.isArray(list)) return;
  const moved = list.filter((_, index) => indexes.includes(index));
  const others = list.filter((_, index) => !indexes.includes(index));
  if (!moved.length) return alert(i18n.t('data.errors.itemsNotFound'));

  const isFull = !hasRoom(ENTRY_ROOM * moved.length);
  // What the board cannot read does not leave it by its ways.
  const cards = key === BOARD_KEY ? readCards(moved) : [];
  const ids = getIds(cards.length ? cards : moved);
  try {
    if (cards.length) {
      // It stamps the board for the other devices, and tells the user itself when that fails.
      const { ok } = trashBoardItems({ ids, setItems: setStoredItems, notifyError: !isFull });
      if (ok || !isFull) return;
    } else if (moveRecords(key, moved, others)) {
      return rememberDeletion(key, ids);
    } else if (!isFull) {
      throw new Error('Failed to move items to trash');
    }
    if (!confirm(i18n.t('data.errors.trashFull'))) return;
    writeText(key, stringifyList(others));
    rememberDeletion(key, ids);
  } catch (error) {
    console.error('Move to trash failed', error);
    const reason = error instanceof Error ? error.message : String(error);
    alert(i18n.t('data.errors.moveToTrashFailed', { error: reason }));
  }
}

/** Each record is in the trash before it leaves its list, unless there is no room for it twice. */
function moveRecords(key: string, moved: readonly unknown[], others: readonly unknown[]): boolean {
  const journal = createJournal();
  const isTrashed = moveToTrash(moved, key);
  journal.write(key, others);
  if (!isTrashed && !moveToTrash(moved, key)) {
    journal.takeBack();
    return false;
  }
  journal.announce();
  announceText(TRASH_KEY);
  return true;
}
