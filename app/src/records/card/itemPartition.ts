import type { BoardItem } from './boardItem';

/** The card's tab. An own `partition` counts even when it is empty, so that a card can leave its old tab. */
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

/** Null stands for all tabs, an empty name for the cards without one. */
export function isItemInPartition(item: BoardItem, partition: string | null): boolean {
  return partition === null || partition === (getItemPartition(item) ?? '');
}
