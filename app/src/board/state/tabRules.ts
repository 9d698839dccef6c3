import {
  ARCHIVED_PARTITION_ID,
  archiveItemsInPartitions,
  isItemArchived,
} from '../../records/card/boardArchive';
import { type BoardItem, cardsById } from '../../records/card/boardItem';
import { ALL_TAB_ID } from '../../records/card/boardTabs';
import {
  getItemPartition,
  isItemInPartition,
  withItemPartition,
} from '../../records/card/itemPartition';
import { normalizeBoardTabs } from '../view/normalizeBoardTabs';

export type StoredBoard = {
  items: readonly BoardItem[];
  userTabs: readonly string[];
  archivedTabs: readonly string[];
};

/**
 * Whether the name stands for the tab with all cards, in any language or as older versions stored
 * it. Users can't give it to a tab of their own.
 */
export const isAllTabName = (name: string) => ['Everything', 'All', '全部'].includes(name.trim());

/**
 * The present name of a tab, which another window or device may have renamed since the board was as in
 * `before`: all cards of the tab are in one new tab then. Undefined if no such tab is found.
 */
export function followTab(name: string, before: StoredBoard, now: StoredBoard): string | undefined {
  const isThere = (tab: string, { userTabs, archivedTabs }: StoredBoard) =>
    userTabs.includes(tab) || archivedTabs.includes(tab);
  if (isThere(name, now)) return name;
  const cards = cardsById(before.items.filter((item) => isItemInPartition(item, name)));
  const tabs = new Set(
    now.items.filter(({ id }) => cards.has(String(id))).map((item) => getItemPartition(item) ?? ''),
  );
  const [tab = ''] = tabs;
  return tabs.size === 1 && isThere(tab, now) && !isThere(tab, before) ? tab : undefined;
}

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
 * Makes cards and tabs agree again after an import, a sync or a change by an older version: the tab
 * of every card in use is in the list, and cards of an archived tab are archived. If no card needs
 * a repair, `items` stays the same list.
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
  // Older cards keep their tab in the field `tab`, and other programs may leave blanks around its
  // name.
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
