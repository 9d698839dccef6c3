import {
  ARCHIVED_PARTITION_ID,
  archiveItemsInPartitions,
  isItemArchived,
} from '../../records/card/boardArchive';
import type { BoardItem } from '../../records/card/boardItem';
import { getItemPartition, withItemPartition } from '../../records/card/itemPartition';
import { ALL_TAB_ID } from '../boardProps';
import { normalizeBoardTabs } from '../view/normalizeBoardTabs';

export type StoredBoard = {
  items: readonly BoardItem[];
  userTabs: readonly string[];
  archivedTabs: readonly string[];
};

/** In any language, and as older versions stored it: no tab of the user's may be called so. */
export const isAllTabName = (name: string) => ['Everything', 'All', '全部'].includes(name.trim());

/** How many cards each tab shows, by its name or id. */
export function countTabs({ items, userTabs, archivedTabs }: StoredBoard): Record<string, number> {
  const own = [ALL_TAB_ID, ARCHIVED_PARTITION_ID, ...userTabs, ...archivedTabs];
  const counts = new Map(own.map((name) => [name, 0]));
  const add = (name: string) => counts.set(name, (counts.get(name) ?? 0) + 1);
  const archived = new Set(archivedTabs);
  for (const item of items) {
    const tab = getItemPartition(item);
    const isPutAway = tab !== undefined && archived.has(tab);
    if (isItemArchived(item) || isPutAway) add(ARCHIVED_PARTITION_ID);
    if (isItemArchived(item)) continue;
    if (!isPutAway) add(ALL_TAB_ID);
    if (tab) add(tab);
  }
  return Object.fromEntries(counts);
}

/**
 * Brings cards and tabs together again, whatever an import, another device or an older version left:
 * every card in use has its tab in the list, and what belongs to an archived tab is archived. What
 * is sound stays the same object.
 */
export function repairBoard(board: StoredBoard, now: string): StoredBoard {
  const [first = ''] = board.userTabs;
  const { userTabs, archivedTabs } = normalizeBoardTabs(
    isAllTabName(first) ? board.userTabs.slice(1) : board.userTabs,
    board.archivedTabs,
    board.items.flatMap((item) => getItemPartition(item) ?? []),
  );
  const items = repairItems(board.items, archivedTabs, now);
  const missing = new Set(
    items.flatMap((item) => (isItemArchived(item) ? [] : (getItemPartition(item) ?? []))),
  );
  const added = [...missing].filter(
    (name) => !userTabs.includes(name) && !archivedTabs.includes(name) && !isAllTabName(name),
  );
  return { items, archivedTabs, userTabs: [...userTabs, ...added] };
}

export function repairItems(
  items: readonly BoardItem[],
  archivedTabs: readonly string[],
  now: string,
): readonly BoardItem[] {
  const isStray = (item: BoardItem) =>
    !isItemArchived(item) && archivedTabs.includes(getItemPartition(item) ?? '');
  // Older cards keep their tab in another field, and outside writers leave blanks around its name.
  const isOld = (item: BoardItem) =>
    Object.hasOwn(item, 'tab') || getItemPartition(item) !== getItemPartition(item)?.trim();
  if (!items.some((item) => isOld(item) || isStray(item))) return items;
  const renewed = items.map((item) =>
    isOld(item)
      ? withItemPartition(item, getItemPartition(item)?.trim(), {
          updatedAt: item.updatedAt ?? now,
        })
      : item,
  );
  return archiveItemsInPartitions(renewed, archivedTabs, now);
}
