import { type BoardItem, cardsById } from '../../records/card/boardItem';
import { getItemPartition, withItemPartition } from '../../records/card/itemPartition';

export type ArchiveBatch = {
  /** The cards before the archive action, and right after it. */
  items: readonly BoardItem[];
  afterItems?: readonly BoardItem[];
  /** The time of archiving that the action set, or null if it brought the cards back. */
  archiveAt: string | null;
};

/** Undoes an archive action, except for cards that were archived or moved again since. */
export function revertArchiveBatch(
  items: readonly BoardItem[],
  { items: before, afterItems = [], archiveAt }: ArchiveBatch,
  now: string,
): BoardItem[] {
  const formerCards = cardsById(before);
  const movedCards = cardsById(afterItems);
  return items.map((item) => {
    const former = formerCards.get(String(item.id));
    if (!former || (item.archivedAt ?? null) !== archiveAt) return item;
    const reverted = { ...item, archivedAt: former.archivedAt ?? null, updatedAt: now };
    const moved = movedCards.get(String(item.id));
    const [tab, archiveTab] = [getItemPartition(former), moved && getItemPartition(moved)];
    return moved && archiveTab !== tab && getItemPartition(item) === archiveTab
      ? withItemPartition(reverted, tab)
      : reverted;
  });
}
