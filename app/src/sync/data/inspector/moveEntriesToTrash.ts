import { readCards } from '../../../records/card/readCard';
import { stringifyList } from '../../../records/stringifyList';
import { deleteCards } from '../../../services/deleteCards';
import { deleteOrAsk } from '../../../services/deleteOrAsk';
import { i18n } from '../../../services/i18n';
import { setStoredItems } from '../../../storage/board/storedItems';
import { createJournal } from '../../../storage/createJournal';
import { rememberDeletion } from '../../../storage/rememberDeletion';
import { reportLocalFailure } from '../../../storage/reportLocalFailure';
import { announceText, parseOr, readText, writeText } from '../../../storage/storedText';
import { getIds } from '../../../storage/tombstones';
import { moveToTrash, TRASH_KEY } from '../../../storage/trash';
import { BOARD_KEY } from '../../../utils/boardSync';

/** The indexes are places in the stored list. */
export function moveEntriesToTrash(key: string, indexes: readonly number[]) {
  const text = readText(key);
  if (text === null) return alert(i18n.t('data.errors.sourceNotFound'));
  const list = parseOr<unknown>(text, null);
  if (!Array.isArray(list)) return;
  const moved = list.filter((_, index) => indexes.includes(index));
  const others = list.filter((_, index) => !indexes.includes(index));
  if (!moved.length) return alert(i18n.t('data.errors.itemsNotFound'));

  try {
    // Cards are deleted as on the board, with a stamp for other devices. Entries that the board can't read
    // are deleted like those of any list.
    const cards = key === BOARD_KEY ? readCards(moved) : [];
    if (cards.length) return void deleteCards({ ids: getIds(cards), setItems: setStoredItems });
    const isDeleted = deleteOrAsk(
      () => moveRecords(key, moved, others),
      () => {
        writeText(key, stringifyList(others));
        return true;
      },
    );
    if (isDeleted) rememberDeletion(key, moved);
  } catch (error) {
    console.error('Move to trash failed', error);
    const reason = error instanceof Error ? error.message : String(error);
    alert(i18n.t('data.errors.moveToTrashFailed', { error: reason }));
  }
}

/**
 * Puts the records into the trash before they leave their list. If there is no room for them twice, they
 * leave the list first.
 */
function moveRecords(key: string, moved: readonly unknown[], others: readonly unknown[]): boolean {
  const journal = createJournal();
  const isTrashed = moveToTrash(moved, key);
  journal.write(key, others);
  if (!isTrashed && !moveToTrash(moved, key)) {
    journal.takeBack();
    reportLocalFailure('not_in_trash');
    return false;
  }
  journal.announce();
  announceText(TRASH_KEY);
  return true;
}
