/*
 * Turns the stored board into props for the tab strip and the archive navigation, without any
 * state of its own. Setters and the menu handler are passed on unchanged, and `onOpenArchive`
 * closes the archive if it is already shown.
 */
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { ARCHIVED_PARTITION_ID, isItemArchived } from '../../records/card/boardArchive';
import { countTabs } from './tabRules';
import type { useArchiveView } from './useArchiveView';
import type { StoredBoardState } from './useStoredBoard';
import type { TabOperations } from './useTabOperations';

/**
 * What the strip of tabs needs, and the navigation between parts of the archive that replaces it
 * there.
 */
export function useTabStrip(
  board: StoredBoardState,
  { handleTabContextMenu }: TabOperations,
  archive: ReturnType<typeof useArchiveView>,
) {
  const { t } = useTranslation();
  const { items, userTabs, visibleTabs, archivedTabs, activeTab, isArchiveView } = board;
  // Counted again only if one of these lists is replaced, not when the user switches tabs.
  const tabCounts = useMemo(
    () => countTabs({ items, userTabs, archivedTabs }),
    [items, userTabs, archivedTabs],
  );
  // The general entry of the archive is listed before the archived tabs, but only if at least one
  // card is archived.
  const hasArchived = useMemo(() => items.some(isItemArchived), [items]);
  return {
    tabs: [t('pasteBoard.tabs.all'), ...visibleTabs],
    tabCounts,
    activeTab,
    isArchiveView,
    archivedTabs: hasArchived ? [ARCHIVED_PARTITION_ID, ...archivedTabs] : archivedTabs,
    onOpenArchive: isArchiveView ? archive.closeArchive : archive.openArchive,
    archiveNavigationProps: {
      items,
      archivedPartitions: archivedTabs,
      availablePartitions: [...userTabs, ...archivedTabs],
      value: board.archivedPartition,
      onChange: board.setArchivedPartition,
      onPartitionMenu: handleTabContextMenu,
    },
  };
}
