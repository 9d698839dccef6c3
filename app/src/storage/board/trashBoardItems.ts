import { isItemArchived } from '../../records/card/boardArchive';
import type { BoardItem, BoardItemId } from '../../records/card/boardItem';
import { getItemPartition, withItemPartition } from '../../records/card/itemPartition';
import { commitBoardChange } from './commitBoardChange';
import type { SetBoardItems } from './storedItems';

export type Deletion = {
  setItems: SetBoardItems;
  ids?: readonly BoardItemId[];
  /** Answers false for a chosen card that must stay, because it has changed meanwhile. */
  matches?: (item: BoardItem) => boolean;
  /** Deletes this tab. Its cards are chosen in place of `ids`. */
  partition?: string;
  /** If false, the chosen cards stay on the board and only leave their tab. */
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
      // On a full storage, the cards have left the stored board before this runs again, and none is found.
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
  // A picture that wasn't stored yet did not go into the trash, so it can't be restored.
  return { ok, items: ok ? items.filter(({ isImagePending }) => !isImagePending) : [] };
}
