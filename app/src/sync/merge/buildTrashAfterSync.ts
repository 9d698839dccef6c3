/*
 * Rebuilds trash entries from the recovery list and the times in the tombstones, then filters the
 * existing trash against them. A card found in both ends up as one merged entry that carries the
 * tombstone's time. Ids are compared as strings, because the tombstones are keyed by them.
 */
import { type BoardItem, cardsById, type TrashEntry } from '../../records/card/boardItem';
import type { TombstoneMap } from '../../storage/tombstones';
import {
  BOARD_KEY,
  BOARD_RECOVERY_KEY,
  isBoardItemDeleted,
  mergeBoardItem,
} from '../../utils/boardSync';

/** Shows every card that any device deleted, and none that was deleted for good or stands on the board. */
export function buildTrashAfterSync(
  trash: readonly TrashEntry[],
  recovery: readonly BoardItem[],
  tombstones: TombstoneMap,
  board: readonly BoardItem[],
): TrashEntry[] {
  const deletedAt = new Map(Object.entries(tombstones[BOARD_KEY] ?? {}));
  const purged = new Map(Object.entries(tombstones[BOARD_RECOVERY_KEY] ?? {}));
  // A card with a tombstone can still stand here, if it was restored after its deletion.
  const standing = cardsById(
    board.filter((card) => !isBoardItemDeleted(card, deletedAt.get(String(card.id)))),
  );

  const rebuilt = new Map<string, TrashEntry<BoardItem>>();
  for (const card of recovery) {
    const id = String(card.id);
    const time = deletedAt.get(id);
    if (time && !purged.has(id) && !standing.has(id)) {
      rebuilt.set(id, { content: card, sourceKey: BOARD_KEY, deletedAt: time });
    }
  }
  const others = trash.filter((entry) => {
    const card = entry.sourceKey === BOARD_KEY && (entry.content as BoardItem | undefined);
    if (!card) return true;
    const id = String(card.id);
    const known = rebuilt.get(id);
    // This changes the rebuilt entry in place, and the old one is then dropped as a duplicate.
    if (known) known.content = mergeBoardItem(card, known.content);
    return !known && !purged.has(id) && !standing.has(id);
  });
  return [...rebuilt.values(), ...others];
}
