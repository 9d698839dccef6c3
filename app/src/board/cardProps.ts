import type { ReactNode, SyntheticEvent } from 'react';
import type { BoardItem, BoardItemId, BoardThought, ThoughtImage } from '../records/card/boardItem';
import type { LinkFailure, MusicLink } from '../records/card/linkMetadata';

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
  /** Whether the card is being edited with a text that could not be stored. */
  isUnsaved: boolean;
  isSelectMode: boolean;
  isDetail: boolean;
  isFullscreen: boolean;
  isSingleColumn: boolean;
  isDoubleColumn: boolean;
  darkMode: boolean;
  showPartitionTag: boolean;
  onStartEditing: (event: SyntheticEvent, item: BoardItem) => void;
  onSaveEdit: (event?: SyntheticEvent) => void;
  /** Called when the caret leaves a text of the card for something else in it. */
  onKeepEdit: () => void;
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
