import { useMemo } from 'react';
import type { BoardItem } from '../../records/card/boardItem';
import { readBoardViewEntry } from './boardViewEntry';
import {
  type BoardView,
  comparePinnedFirst,
  selectBoardItems,
  shuffleBoardItems,
} from './selectBoardItems';

type Options = BoardView & {
  items: readonly BoardItem[];
  isRandomSort: boolean;
  /** A number from 0 to 1. Each gives another random order. */
  randomSeed: number;
  shuffledAt?: number;
  displayLimit: number;
};

/** The cards that the board shows, and what is known of each card by its id. */
export function useBoardItems({
  items,
  archivedTabs,
  activeTab,
  allTabId,
  archivedPartition,
  filterMode,
  searchQuery,
  chosenSince,
  isRandomSort,
  randomSeed,
  shuffledAt,
  displayLimit,
  writtenIds,
  touchedIds,
}: Options) {
  const normalizedById = useMemo(
    () => new Map(items.map((item) => [item.id, readBoardViewEntry(item)])),
    [items],
  );
  // All cards are sorted before some are selected, so that a search need not sort again.
  const seed = isRandomSort ? randomSeed : null;
  const ordered = useMemo(
    () =>
      seed === null
        ? items.toSorted(comparePinnedFirst)
        : shuffleBoardItems(items, seed, shuffledAt),
    [items, seed, shuffledAt],
  );
  const sortedItems = useMemo(() => {
    const place = { archivedTabs, activeTab, allTabId, archivedPartition };
    const search = { filterMode, searchQuery, chosenSince };
    return selectBoardItems(ordered, { ...place, ...search, writtenIds, touchedIds });
  }, [
    ordered,
    archivedTabs,
    activeTab,
    allTabId,
    archivedPartition,
    filterMode,
    searchQuery,
    chosenSince,
    writtenIds,
    touchedIds,
  ]);
  const visibleItems = useMemo(
    () => sortedItems.filter(({ id }, place) => place < displayLimit || writtenIds.has(id)),
    [sortedItems, displayLimit, writtenIds],
  );
  return { sortedItems, visibleItems, normalizedById };
}
