import type {
  MouseEvent,
  PointerEvent,
  ReactNode,
  Ref,
  RefCallback,
  RefObject,
  SyntheticEvent,
} from 'react';
import type { BoardItem, BoardItemId, BoardThought, ThoughtImage } from '../records/card/boardItem';
import type { LinkFailure, MusicLink } from '../records/card/linkMetadata';
import type { PlaySound } from '../services/useSound';
import type { TitleControl } from '../ui/ModuleTitleToggle';

/**
 * The props that the components of the board get from `PasteBoard`, which holds all state of one
 * board in one window.
 */

/** The id of the tab that shows all cards. */
export const ALL_TAB_ID = '__ALL__';

export type BoardFilterMode = 'all' | 'text' | 'image' | 'video' | 'music' | 'checklist';

type Setter<Value> = (value: Value) => void;
type Updater<Value> = (change: Value | ((value: Value) => Value)) => void;

export type SaveThought = (
  itemId: BoardItemId,
  thoughtId: string | null,
  text: string,
  images?: readonly ThoughtImage[],
) => boolean;

/** An image card, an image of a thought or one of a text. */
export type ImageItem = Pick<BoardItem, 'type' | 'content' | 'filename'> & Partial<BoardItem>;

export type VideoProgress = { currentTime: number; duration: number };

export type FloatingVideo = {
  type: 'youtube' | 'bilibili';
  id: string;
  /** The card's text when its video was moved into the floating player. */
  content: string;
  /** Whether the player in the card was playing. Missing means yes. */
  shouldPlay?: boolean;
  itemId: BoardItemId;
  isFromPreview?: boolean;
};

export type FloatingMusic = {
  provider: 'netease';
  itemId: BoardItemId;
  id: NonNullable<MusicLink['id']>;
  type: number;
  cover?: string;
  title?: string;
  artist?: string;
  autoplay?: boolean;
};

/** How the last manual update of a card's link went. */
export type MetadataRefreshState =
  'loading' | 'success' | 'unchanged' | 'error' | 'unavailable' | Exclude<LinkFailure, 'not_found'>;

/** The form of the one card that is being edited. */
export type CardEditForm = {
  editTitle: string;
  setEditTitle: Setter<string>;
  editText: string;
  setEditText: Setter<string>;
  /** Older cards had one note, which is shown as the first thought. */
  editNote: string;
  setEditNote: Setter<string>;
  editThoughts: readonly BoardThought[];
  setEditThoughts: Updater<readonly BoardThought[]>;
  editSourceUrl: string;
  setEditSourceUrl: Setter<string>;
};

/**
 * The props of a card. Callbacks act on the board as it is when they are called, so a card may hold
 * older ones.
 */
export type BoardCardProps = CardEditForm & {
  item: BoardItem;
  domId: string;
  isSelected: boolean;
  /** The card's place in the order of selection, from 1; null if it is not selected. */
  selectionOrder: number | null;
  isEditing: boolean;
  isSelectMode: boolean;
  isDetail: boolean;
  isFullscreen: boolean;
  isSingleColumn: boolean;
  isDoubleColumn: boolean;
  darkMode: boolean;
  showPartitionTag: boolean;
  onStartEditing: (event: SyntheticEvent, item: BoardItem) => void;
  onSaveEdit: (event?: SyntheticEvent) => void;
  onCancelEdit: () => void;
  onSaveThought: SaveThought;
  onDelete: (id: BoardItemId) => void;
  onToggleArchive: (id: BoardItemId) => void;
  archiveRestoreLabel?: string;
  onMoveToTab: (id: BoardItemId) => void;
  onTogglePin: (id: BoardItemId) => void;
  onToggleSelect: (id: BoardItemId) => void;
  /**
   * Gets the text after the box, the state that the box shows before the click, and the number of
   * its line, from 1.
   */
  onToggleTask: (id: BoardItemId, text: string, checked: boolean, line?: number) => void;
  onRefreshMetadata: (id: BoardItemId) => Promise<void> | void;
  isRefreshingMetadata: boolean;
  metadataRefreshState?: MetadataRefreshState;
  onCopyToClipboard: (text: string, copyKey: string, itemType: BoardItem['type']) => Promise<void>;
  /** The key of the last copy, for two seconds; `link:<id>` for a card's address. */
  copySuccessId: string | null;
  copyWithNote?: boolean;
  onCopyPermalink: (id: BoardItemId) => Promise<boolean>;
  onOpenDetail: () => void;
  /** Shows the tab with this name. An empty name stands for no tab. */
  onSwitchTab: (name: string) => void;
  videoProgressTime: number | VideoProgress;
  onVideoProgress: (videoId: string, progress: number | VideoProgress) => void;
  floatingMusic: FloatingMusic | null;
  setFloatingMusic: Setter<FloatingMusic | null>;
  floatingVideo: FloatingVideo | null;
  setFloatingVideo: Setter<FloatingVideo | null>;
  setIsPausedVideo: Setter<boolean>;
  mediaPlayState?: boolean;
  onMediaPlayStateChange: (id: BoardItemId, isPlaying: boolean) => void;
  onShowImagePreview: (image: ImageItem) => void;
};

/** Draws a card. Without `isSingleColumn`, the number of columns in the current view decides. */
export type RenderBoardItem = (item: BoardItem, isSingleColumn?: boolean | null) => ReactNode;

export type BoardItemListProps = {
  visibleItems: readonly BoardItem[];
  sortedItemsLength: number;
  mainColumnCount: number;
  maxAllowedColumns: number;
  isFullscreen: boolean;
  searchQuery: string;
  isArchiveView?: boolean;
  renderItem: RenderBoardItem;
  listScrollRef: RefObject<HTMLElement | null>;
  onScroll: () => void;
};

/**
 * `prepare` remembers the cards that are there now, and returns a function that deletes them later.
 * `true` deletes them at once.
 */
export type ClearAll = {
  (mode: 'prepare'): false | (() => boolean);
  (mode: true): boolean;
};

export type BoardHeaderProps = {
  titleControl?: TitleControl | null;
  onToggleFullscreen?: (isFullscreen: boolean) => void;
  isFullscreen: boolean;
  /** All cards of the board, and those of the current view. */
  itemsLength: number;
  sortedItemsLength: number;
  searchQuery: string;
  setSearchQuery: Setter<string>;
  isSearchFocused: boolean;
  setIsSearchFocused: Setter<boolean>;
  isTouchDevice: boolean;
  isSelectMode: boolean;
  setIsSelectMode: Setter<boolean>;
  selectedItems: ReadonlySet<BoardItemId>;
  selectAll: () => void;
  copySelected: () => void;
  copySucceeded: boolean;
  moveSelectedToTab: () => void;
  deleteSelected: () => void;
  onExitSelectMode: () => void;
  showHeaderMoreMenu: boolean;
  setShowHeaderMoreMenu: Setter<boolean>;
  isViewOptionsOpen: boolean;
  setIsViewOptionsOpen: Setter<boolean>;
  isRandomSort: boolean;
  setIsRandomSort: Setter<boolean>;
  setRandomSeed: Setter<number>;
  filterMode: BoardFilterMode;
  setFilterMode: Setter<BoardFilterMode>;
  mainColumnCount: number;
  setMainColumnCount: Setter<number>;
  fullscreenColumnCount: number;
  setFullscreenColumnCount: Setter<number>;
  maxAllowedColumns: number;
  clearAll: ClearAll;
  /** Opens the gallery with all pictures; missing on a board without any. */
  onOpenGallery?: () => void;
  playSound: PlaySound;
  searchShortcutLabel?: string;
};

export type ArchivedPartitionFilterProps = {
  items: readonly BoardItem[];
  archivedPartitions?: readonly string[];
  availablePartitions?: readonly string[];
  /**
   * The part of the archive that is shown: null for all of it, the empty text for cards without a
   * tab.
   */
  value: string | null;
  onChange: Setter<string | null>;
  onPartitionMenu: (event: SyntheticEvent, partition: string) => void;
};

export type BoardCommandBarProps = {
  archivedTabs: readonly string[];
  isArchiveView?: boolean;
  onOpenArchive: () => void;
  archiveNavigationProps: ArchivedPartitionFilterProps;
  /** The label of the tab with all cards, then the user's tabs. */
  tabs: readonly string[];
  activeTab: string;
  tabCounts: Readonly<Record<string, number>>;
  draggedTab: string | null;
  handleTabPointerDown: (event: PointerEvent, name: string) => void;
  handleTabPointerEnter: (event: PointerEvent, name: string) => void;
  handleTabContextMenu: (event: SyntheticEvent, name: string) => void;
  handleRenameTab: (name: string) => void;
  setActiveTab: (name: string) => void;
  playSound: PlaySound;
  handleAddTab: () => void;
  isCreatingTab: boolean;
  setIsCreatingTab: Setter<boolean>;
  newTabInputRef: Ref<HTMLInputElement>;
  newTabName: string;
  setNewTabName: Setter<string>;
  confirmAddTab: (name: string) => void;
  isTabsExpanded: boolean;
  setIsTabsExpanded: Setter<boolean>;
  /** The unsent text, and the field that holds it. */
  input: string;
  setInput: Setter<string>;
  draftInputRef: RefCallback<HTMLElement>;
  addItem: (event?: SyntheticEvent) => void;
  addItemFromText: (text: string) => Promise<boolean>;
  onAddImage: (file: File) => Promise<void>;
  isTouchDevice: boolean;
  isDragEnabled?: boolean;
};

export type FullscreenBoardOverlayProps = {
  isOpen: boolean;
  overlayRef: Ref<HTMLElement>;
  /** Whether the user drags something over the page that the board would take. */
  isDraggingOver: boolean;
  onToggleFullscreen: (isFullscreen: boolean) => void;
  /** The props of the header, with the state of the large view's own panel. */
  headerProps: Omit<
    BoardHeaderProps,
    | 'titleControl'
    | 'onToggleFullscreen'
    | 'isFullscreen'
    | 'itemsLength'
    | 'mainColumnCount'
    | 'setMainColumnCount'
    | 'showHeaderMoreMenu'
    | 'setShowHeaderMoreMenu'
    | 'isViewOptionsOpen'
    | 'setIsViewOptionsOpen'
  > & {
    isFullscreenViewOptionsOpen: boolean;
    setIsFullscreenViewOptionsOpen: Setter<boolean>;
  };
  fullscreenColumnCount: number;
  maxAllowedColumns?: number;
  visibleItems: readonly BoardItem[];
  renderItem: RenderBoardItem;
  listScrollRef: RefObject<HTMLElement | null>;
  onScroll: () => void;
  activeArchivedTab: string;
  commandCenterProps: Omit<BoardCommandBarProps, 'playSound' | 'isDragEnabled'>;
};

export type TabMenu = {
  tab: string | null;
  x: number;
  y: number;
  /** The element that opened the menu. The focus returns there. */
  trigger?: HTMLElement | null;
};

export type TabContextMenuProps = {
  tabContextMenu: TabMenu;
  handleRenameTab: (name: string) => void;
  handleArchiveTab: (event: MouseEvent, name: string) => void;
  handleRestoreTab: (name: string) => void;
  handleDeleteTab: (event: MouseEvent, name: string) => void;
  closeTabContextMenu: () => void;
  isArchived?: boolean;
  hasArchivedContents?: boolean;
};

/** The dialog that is open, one at a time. A closed one keeps its data until it has disappeared. */
export type BoardModalState = { isOpen: boolean } & (
  | { type: null; data?: unknown }
  | { type: 'deleteReferencedItem'; data: { id: BoardItemId; referenceCount: number } }
  | { type: 'renameTab' | 'deleteTab' | 'archiveTab'; data: string }
  | { type: 'moveTab'; data: { count: number; itemId?: BoardItemId } }
  | { type: 'deleteSelected'; data: number }
);

export type BoardModalsProps = {
  modalState: BoardModalState;
  closeModals: () => void;
  confirmRenameTab: (name: string) => void;
  confirmMoveToTab: (name: string) => void;
  confirmDeleteTab: () => void;
  confirmArchiveTab: () => void;
  confirmDeleteSelected: () => void;
  confirmDeleteItem: () => void;
  tabs: readonly string[];
  deleteTabWithContent: boolean;
  setDeleteTabWithContent: Setter<boolean>;
};

export type UndoToastProps = {
  showUndoToast: boolean;
  setShowUndoToast: Setter<boolean>;
  count: number;
  message: string;
  handleUndoAction: () => void;
  handleRedoAction: () => void;
  canUndo?: boolean;
  canRedo?: boolean;
};
