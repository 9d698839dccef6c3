import type { BoardItem } from './boardItem';

/**
 * The tab of a card. A field `partition` counts even if it is empty, so that a card can leave the tab
 * in its older field.
 */
export function getItemPartition(item: BoardItem | null | undefined): string | undefined {
  if (!item) return undefined;
  return (Object.hasOwn(item, 'partition') ? item.partition : item.tab) || undefined;
}

export function withItemPartition(
  item: BoardItem,
  partition: string | null | undefined,
  extra: Partial<BoardItem> = {},
): BoardItem {
  const { partition: _former, tab: _older, ...card } = { ...item, ...extra };
  return partition ? { ...card, partition } : card;
}

/** Whether a card is in a tab. Null stands for all tabs, and an empty name for the cards without one. */
export function isItemInPartition(item: BoardItem, partition: string | null): boolean {
  return partition === null || partition === (getItemPartition(item) ?? '');
}
