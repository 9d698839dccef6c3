import { isItemArchived } from '../../records/card/boardArchive';
import type { BoardItem, BoardItemId } from '../../records/card/boardItem';
import { getItemPartition, withItemPartition } from '../../records/card/itemPartition';
import { commitBoardChange } from './commitBoardChange';
import type { SetBoardItems } from './storedItems';

export type Deletion = {
  setItems: SetBoardItems;
  ids?: readonly BoardItemId[];
  /** Spares a chosen card that has changed since. */
  matches?: (item: BoardItem) => boolean;
  /** Deletes this tab and chooses its cards instead. */
  partition?: string;
  /** Else the cards stay and only leave their tab. */
  deleteContents?: boolean;
  isForGood?: boolean;
  notifyError?: boolean;
};

export function trashBoardItems({
  setItems,
  ids = [],
  matches = () => true,
  partition,
  deleteContents = true,
  isForGood,
  notifyError = true,
}: Deletion): { ok: boolean; items: BoardItem[] } {
  const chosen = new Set(ids.map(String));
  const isChosen = (item: BoardItem) =>
    partition ? getItemPartition(item) === partition : chosen.has(String(item.id)) && matches(item);
  const now = new Date().toISOString();
  let items: BoardItem[] = [];

  const { ok } = commitBoardChange({
    setItems,
    isForGood,
    notifyError,
    updateItems(current) {
      const found = current.filter(isChosen);
      // Where storage is full, they have left the board before it is written.
      if (found.length) items = found;
      if (deleteContents) return current.filter((item) => !isChosen(item));
      return current.map((item) =>
        isChosen(item) && !isItemArchived(item)
          ? withItemPartition(item, null, { updatedAt: now })
          : item,
      );
    },
    updatePartitions: partition
      ? (_key, names) => names.filter((name) => name !== partition)
      : undefined,
  });
  // A picture on its way in is in no trash, and could not come back from one.
  return { ok, items: ok ? items.filter(({ isImagePending }) => !isImagePending) : [] };
}
