/*
 * Mounts the docked board and the large view over one set of local state, so that tests can click
 * through bars, menus and lists. Both views share the header, bar and list props; the panel flags,
 * column counts and scroll refs are separate. Most actions on cards and tabs do nothing, so the
 * cards shown depend on the props alone. `header` and `bar` are spread last into their shared
 * objects and replace the defaults there.
 */
import { useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { ARCHIVED_PARTITION_ID } from '../../records/card/boardArchive';
import type { BoardItem } from '../../records/card/boardItem';
import type { PlaySound } from '../../services/useSound';
import { Card } from '../../ui/Card';
import {
  ALL_TAB_ID,
  type BoardCommandBarProps,
  type BoardFilterMode,
  type BoardHeaderProps,
  type RenderBoardItem,
} from '../boardProps';
import { BoardCommandBar } from './bar/BoardCommandBar';
import { FullscreenBoardOverlay } from './FullscreenBoardOverlay';
import { BoardHeader } from './header/BoardHeader';
import { BoardItemList } from './list/BoardItemList';

type TestBoardProps = {
  /**
   * Used for the header's count, the count of the first tab and the archive's filter. The default
   * is made anew on each render, so pass a fixed array where identity matters.
   */
  items?: readonly BoardItem[];
  /**
   * What the lists draw, `items` unless given. Neither the search text nor the filter mode narrows
   * it here; a test of a filtered list passes the shorter list itself.
   */
  visibleItems?: readonly BoardItem[];
  userTabs?: readonly string[];
  archivedTabs?: readonly string[];
  /**
   * Only the first column count of the docked list; a later change of this prop has no effect. The
   * large view starts with 3.
   */
  columns?: number;
  maxAllowedColumns?: number;
  /**
   * Like `columns`, read once; afterwards the header and the large view's exit change the state.
   */
  isFullscreen?: boolean;
  playSound?: PlaySound;
  header?: Partial<BoardHeaderProps>;
  bar?: Partial<BoardCommandBarProps>;
  renderItem?: RenderBoardItem;
};

/**
 * The board's bars, menus and lists with the state that tests need to use them. The cards are plain
 * texts.
 */
export function TestBoard({
  items = createItems(5),
  visibleItems = items,
  userTabs = ['Reading', 'Home'],
  archivedTabs = [],
  columns = 2,
  maxAllowedColumns = 4,
  isFullscreen: isFullscreenFirst = false,
  playSound = (() => undefined) as unknown as PlaySound,
  header,
  bar,
  renderItem = renderCard,
}: TestBoardProps) {
  const [isFullscreen, setFullscreen] = useState(isFullscreenFirst);
  const [searchQuery, setSearchQuery] = useState('');
  const [isSearchFocused, setIsSearchFocused] = useState(false);
  const [isSelectMode, setIsSelectMode] = useState(false);
  const [isMenuOpen, setMenuOpen] = useState(false);
  // The docked board stays mounted behind the large view, so one shared flag would open the panel
  // in both.
  const [isPanelOpen, setPanelOpen] = useState(false);
  const [isLargePanelOpen, setLargePanelOpen] = useState(false);
  const [isRandomSort, setIsRandomSort] = useState(false);
  const [filterMode, setFilterMode] = useState<BoardFilterMode>('all');
  const [mainColumnCount, setMainColumnCount] = useState(columns);
  const [fullscreenColumnCount, setFullscreenColumnCount] = useState(3);
  const [activeTab, setActiveTab] = useState(ALL_TAB_ID);
  const [partition, setPartition] = useState<string | null>(null);
  const [isCreatingTab, setIsCreatingTab] = useState(false);
  const [newTabName, setNewTabName] = useState('');
  const [isTabsExpanded, setIsTabsExpanded] = useState(false);
  const [input, setInput] = useState('');
  const newTabInputRef = useRef<HTMLInputElement>(null);
  const dockedList = useRef<HTMLElement>(null);
  const largeList = useRef<HTMLElement>(null);
  const isArchiveView = activeTab === ARCHIVED_PARTITION_ID;
  const nothing = () => {};

  const headerProps = {
    sortedItemsLength: items.length,
    searchQuery,
    setSearchQuery,
    isSearchFocused,
    setIsSearchFocused,
    isTouchDevice: false,
    isSelectMode,
    setIsSelectMode,
    selectedItems: new Set<number>(),
    selectAll: nothing,
    copySelected: nothing,
    copySucceeded: false,
    moveSelectedToTab: nothing,
    deleteSelected: nothing,
    onExitSelectMode: () => setIsSelectMode(false),
    isRandomSort,
    setIsRandomSort,
    setRandomSeed: nothing,
    filterMode,
    setFilterMode,
    fullscreenColumnCount,
    setFullscreenColumnCount,
    maxAllowedColumns,
    clearAll: (() => false) as BoardHeaderProps['clearAll'],
    playSound,
    ...header,
  };
  const barProps = {
    archivedTabs,
    isArchiveView,
    // Works as a switch: from the archive it leads to the tab for all cards, not to the tab that
    // was active before.
    onOpenArchive: () => setActiveTab(isArchiveView ? ALL_TAB_ID : ARCHIVED_PARTITION_ID),
    archiveNavigationProps: {
      items,
      archivedPartitions: archivedTabs,
      availablePartitions: [...userTabs, ...archivedTabs],
      value: partition,
      onChange: setPartition,
      onPartitionMenu: nothing,
    },
    tabs: ['All', ...userTabs],
    activeTab,
    tabCounts: { [ALL_TAB_ID]: items.length, Reading: 2 },
    draggedTab: null,
    handleTabPointerDown: nothing,
    handleTabPointerEnter: nothing,
    handleTabContextMenu: nothing,
    handleRenameTab: nothing,
    // The bar hands over the label of its first tab, while the active tab is compared by id, so
    // the label is turned back into the id here.
    setActiveTab: (name: string) => setActiveTab(name === 'All' ? ALL_TAB_ID : name),
    handleAddTab: () => {
      // The field is drawn only while `isCreatingTab` is set. Rendering at once puts it into the
      // page before the next line; with a normal update the ref would still be null and nothing
      // would get the focus.
      flushSync(() => setIsCreatingTab(true));
      newTabInputRef.current?.focus();
    },
    isCreatingTab,
    setIsCreatingTab,
    newTabInputRef,
    newTabName,
    setNewTabName,
    confirmAddTab: nothing,
    isTabsExpanded,
    setIsTabsExpanded,
    input,
    setInput,
    draftInputRef: nothing,
    // Sending only empties the draft; no card is added.
    addItem: () => setInput(''),
    // Reports success for every text without storing it.
    addItemFromText: async () => true,
    onAddImage: async () => {},
    isTouchDevice: false,
    ...bar,
  };
  // The scroll refs are left out because each view has its own scrolling element.
  const listProps = {
    visibleItems,
    renderItem,
    onScroll: nothing,
  };

  // The docked card turns invisible instead of being unmounted, so it keeps its place and state
  // for the way back.
  return (
    <>
      <Card className={`flex h-150 flex-col ${isFullscreen ? 'invisible' : ''}`}>
        <BoardHeader
          {...headerProps}
          itemsLength={items.length}
          isFullscreen={isFullscreen}
          onToggleFullscreen={setFullscreen}
          showHeaderMoreMenu={isMenuOpen}
          setShowHeaderMoreMenu={setMenuOpen}
          isViewOptionsOpen={isPanelOpen}
          setIsViewOptionsOpen={setPanelOpen}
          mainColumnCount={mainColumnCount}
          setMainColumnCount={setMainColumnCount}
        />
        <BoardItemList
          {...listProps}
          sortedItemsLength={visibleItems.length}
          mainColumnCount={mainColumnCount}
          maxAllowedColumns={maxAllowedColumns}
          isFullscreen={isFullscreen}
          isArchiveView={isArchiveView}
          searchQuery={searchQuery}
          listScrollRef={dockedList}
        />
        <BoardCommandBar {...barProps} playSound={playSound} />
      </Card>
      <FullscreenBoardOverlay
        {...listProps}
        isOpen={isFullscreen}
        overlayRef={nothing}
        isDraggingOver={false}
        onToggleFullscreen={setFullscreen}
        headerProps={{
          ...headerProps,
          isFullscreenViewOptionsOpen: isLargePanelOpen,
          setIsFullscreenViewOptionsOpen: setLargePanelOpen,
        }}
        fullscreenColumnCount={fullscreenColumnCount}
        maxAllowedColumns={maxAllowedColumns}
        listScrollRef={largeList}
        activeArchivedTab={activeTab}
        commandCenterProps={barProps}
      />
    </>
  );
}

/**
 * Ids and texts count from 1: `createItems(2)` gives the ids 1 and 2 with "Card 1" and "Card 2".
 * The cast covers the fields of a card that are left out.
 */
export function createItems(count: number): BoardItem[] {
  return Array.from({ length: count }, (_, index) => ({
    id: index + 1,
    type: 'text',
    content: `Card ${index + 1}`,
  })) as BoardItem[];
}

/**
 * May stand below `TestBoard`, as the default that names it is read only on rendering, when the
 * module has run to its end.
 */
const renderCard = ({ id, content }: BoardItem) => (
  <article key={id} className="rounded-inner border border-line p-4">
    {content}
  </article>
);
