import type { BoardItem } from './boardItem';
import { getItemPartition, withItemPartition } from './itemPartition';

/** Stored as the selected tab while the board shows its archive. */
export const ARCHIVED_PARTITION_ID = '__tavrin_archived_items__';

export function isItemArchived(item: BoardItem): boolean {
  return Boolean(item.archivedAt);
}

/** Whether a card is in the archive, since it or its tab was archived. */
export function isItemInArchive(
  item: BoardItem,
  archivedPartitions: readonly string[] = [],
): boolean {
  return isItemArchived(item) || archivedPartitions.includes(getItemPartition(item) ?? '');
}

/** Takes a card out of the archive. It loses its tab if that was deleted meanwhile. */
export function unarchiveItem(
  item: BoardItem,
  userTabs: readonly string[],
  now = new Date().toISOString(),
): BoardItem {
  const tab = userTabs.find((name) => name === getItemPartition(item));
  return withItemPartition(item, tab, { archivedAt: null, updatedAt: now });
}

export function toggleItemArchive(
  item: BoardItem,
  userTabs: readonly string[],
  archivedPartitions: readonly string[] = [],
  now = new Date().toISOString(),
): BoardItem {
  return isItemInArchive(item, archivedPartitions)
    ? unarchiveItem(item, userTabs, now)
    : { ...item, archivedAt: now, updatedAt: now };
}

export function archiveItemsInPartitions(
  items: readonly BoardItem[],
  partitions: readonly string[],
  at: string,
): BoardItem[] {
  return archiveItems(items, at, (item) => partitions.includes(getItemPartition(item) ?? ''));
}

/** Removes the tabs whose cards are all archived. A tab that never had a card stays. */
export function pruneArchivedTabs(tabs: readonly string[], items: readonly BoardItem[]): string[] {
  const used = new Set(items.map(getItemPartition));
  const open = new Set(items.filter((item) => !isItemArchived(item)).map(getItemPartition));
  return tabs.filter((tab) => !used.has(tab) || open.has(tab));
}

function archiveItems(
  items: readonly BoardItem[],
  at: string,
  isChosen: (item: BoardItem) => boolean,
): BoardItem[] {
  return items.map((item) =>
    isItemArchived(item) || !isChosen(item) ? item : { ...item, archivedAt: at, updatedAt: at },
  );
}
