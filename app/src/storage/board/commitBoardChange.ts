/*
 * Commits one change of the board as a unit. updateItems first runs on the stored cards to find
 * which leave and which come back; from that, the trash, the tombstones and the tab lists are
 * written through a journal. The cards themselves go last, through setItems, where returning cards
 * are stamped as restored. If that fails, the journal takes its writes back; only after success
 * does it announce them.
 */
import { type BoardItem, type BoardItemId, cardsById } from '../../records/card/boardItem';
import { normalizeTabList } from '../../records/card/boardTabs';
import { keepUnreadable } from '../../records/read/readList';
import { readStored } from '../../records/read/readStored';
import {
  BOARD_KEY,
  initializeBoardItem,
  mergeBoardItem,
  type StoredTabList,
  stampBoardItem,
  stampPartitionList,
} from '../../utils/boardSync';
import { createJournal } from '../createJournal';
import { reportLocalFailure } from '../reportLocalFailure';
import { readText } from '../storedText';
import { DELETED_IDS_KEY, readTombstones, stampDeletion, type TombstoneMap } from '../tombstones';
import { TRASH_KEY, withTrashed } from '../trash';
import { readStoredItems, type SetBoardItems } from './storedItems';
import { readTrashedCards } from './trashedCards';

const TAB_LIST_KEYS = ['nefo-pasteboard-tabs', 'nefo-pasteboard-archived-tabs'] as const;
export type TabListKey = (typeof TAB_LIST_KEYS)[number];

export type BoardChange = {
  /**
   * Runs on the stored cards, and again on those of the setter, among which may be pictures that aren't stored yet.
   */
  updateItems: (items: readonly BoardItem[]) => BoardItem[];
  setItems: SetBoardItems;
  updatePartitions?: (key: TabListKey, names: string[], items: readonly BoardItem[]) => string[];
  /** Cards that are restored even when they are still on the board. */
  restoreIds?: readonly BoardItemId[];
  /** Removed cards don't go into the trash. */
  isForGood?: boolean;
  notifyError?: boolean;
  history?: boolean;
};

/**
 * Changes the cards together with the trash, the tombstones and the tab lists, or nothing at all. Answers the
 * cards that left the board.
 */
export function commitBoardChange({
  updateItems,
  setItems,
  updatePartitions,
  restoreIds = [],
  isForGood = false,
  notifyError = true,
  history = false,
}: BoardChange): { ok: boolean; items: BoardItem[] } {
  let journal = createJournal();
  try {
    const stored = readStoredItems();
    const next = updateItems(stored);
    const before = cardsById(stored);
    const after = cardsById(next);
    const restored = new Set(restoreIds.map(String));
    const removed = stored.filter(({ id }) => !after.has(String(id)));
    // With cards 1 and 2 stored, 2 and 3 left after the update and restoreIds [2], card 1 is
    // removed, while 3 (new to the board) and 2 (asked for) are returning.
    const returning = new Set(
      [...after.keys()].filter((id) => !before.has(id) || restored.has(id)),
    );
    // Has to be read before writeAround, which drops the tombstones of returning cards, since
    // restoreCard still needs their deletion times.
    const deletions = new Map(Object.entries(readTombstones()[BOARD_KEY] ?? {}));

    const deletedAt = stampDeletion(removed);
    const writeAround = () => {
      if (removed.length && !isForGood) {
        journal.write(TRASH_KEY, withTrashed(removed, BOARD_KEY, deletedAt));
      }
      if (removed.length || returning.size) {
        journal.write(DELETED_IDS_KEY, withTombstones(removed, returning, deletedAt));
      }
      for (const key of updatePartitions ? TAB_LIST_KEYS : []) {
        const list = readStored<StoredTabList>(key, JSON.parse(readText(key) ?? '[]'), []);
        const names = normalizeTabList(list);
        const changed = updatePartitions?.(key, names, next);
        // Order counts in this comparison, so a list with the same names in another order is
        // written too.
        if (!changed || JSON.stringify(changed) === JSON.stringify(names)) continue;
        journal.write(key, stampPartitionList(list, changed, Date.now(), { history }));
      }
    };
    try {
      writeAround();
    } catch (error) {
      // With no card to remove, the board can't make room, so a second attempt would be pointless.
      if (!removed.length) throw error;
      // Where storage is full, the trash can only grow once the board has shrunk.
      journal.takeBack();
      // The old journal still holds the entries it took back, and would announce them too.
      journal = createJournal();
      const kept = stored.filter(({ id }) => after.has(String(id)));
      // Only drops the removed cards; edits and additions wait for setItems. As a journal entry,
      // the longer board comes back if a later step fails.
      journal.write(BOARD_KEY, keepUnreadable(stored, kept));
      writeAround();
    }

    const trashed = returning.size ? readTrashedCards() : new Map<string, BoardItem>();
    const isSaved = setItems(
      (items) => {
        const current = cardsById(items);
        return updateItems(items).map((card) => {
          const id = String(card.id);
          const known = current.get(id);
          // A card that the setter already has passes unchanged unless restoreIds names it.
          if (!returning.has(id) || (known && !restored.has(id))) return card;
          const former = known ?? trashed.get(id);
          // Found neither in the trash nor among the tombstones, the card was never deleted and
          // needs no restore stamp.
          const isNew = !former && !deletions.has(id);
          return isNew ? card : restoreCard(card, former, deletions.get(id));
        });
      },
      { notifyError, history },
    );
    if (isSaved) {
      journal.announce();
      return { ok: true, items: removed };
    }
    journal.takeBack();
  } catch (error) {
    journal.takeBack();
    if (notifyError) reportLocalFailure(error);
  }
  return { ok: false, items: [] };
}

/**
 * A removed card that already has a tombstone gets the new time, because later entries win in
 * Object.fromEntries.
 */
function withTombstones(
  removed: readonly BoardItem[],
  returning: ReadonlySet<string>,
  deletedAt: string,
): TombstoneMap {
  const lists = readTombstones();
  const deleted = [
    ...Object.entries(lists[BOARD_KEY] ?? {}).filter(([id]) => !returning.has(id)),
    ...removed.map(({ id }) => [id, deletedAt]),
  ];
  return { ...lists, [BOARD_KEY]: deleted.length ? Object.fromEntries(deleted) : undefined };
}

/** Dates the restored card later than its deletion, whose tombstone other devices may still hold. */
function restoreCard(
  card: BoardItem,
  former: BoardItem | undefined,
  deletedAt?: string,
): BoardItem {
  const { createdAt = 0, updatedAt } = card;
  const copy = card._boardSync ? card : initializeBoardItem({ ...card, updatedAt: createdAt });
  const merged = mergeBoardItem(former, copy);
  // If this clock runs five seconds behind the deletion, the result is the deletion time plus 1
  // ms. Without a readable time, the right side is 1 and the clock wins.
  const now = Math.max(Date.now(), (Date.parse(deletedAt ?? '') || 0) + 1);
  return stampBoardItem(merged, { ...merged, updatedAt }, now, { restore: true });
}
