/*
 * Turns the board's state into one React element per card, and hands out the same element again
 * while nothing about that card has changed. Each render flattens the state into one object of
 * shared props, which is exchanged only when a value in it differs. While that object stays, a
 * card comes straight from the cache. After an exchange, the card's own props are derived again
 * and compared with those of its last element, and a new element is created only if they differ.
 * Because values are compared by identity, state has to be replaced, not changed in place.
 */
import { type ReactElement, useCallback, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { isItemInArchive } from '../records/card/boardArchive';
import type { BoardItem } from '../records/card/boardItem';
import { ALL_TAB_ID } from '../records/card/boardTabs';
import { readLinkFacts } from '../records/card/linkFacts';
import type { useCapture } from './capture/useCapture';
import type { useLinkUpdates } from './capture/useLinkUpdates';
import { areBoardCardPropsEqual } from './card/areBoardCardPropsEqual';
import { BoardCard } from './card/BoardCard';
import { BoardCardSlot } from './card/BoardCardHosts';
import type { BoardCardProps, RenderBoardItem } from './cardProps';
import type { useFloatingPlayers } from './media/useFloatingPlayers';
import type { useCardEditing } from './state/useCardEditing';
import type { CardOperations } from './state/useCardOperations';
import type { useColumnCounts } from './state/useColumnCounts';
import type { useGallery } from './state/useGallery';
import type { useLocatedCard } from './state/useLocatedCard';
import type { usePlayStates } from './state/usePlayStates';
import type { Selection } from './state/useSelection';
import type { StoredBoardState } from './state/useStoredBoard';
import type { TabOperations } from './state/useTabOperations';
import { readBoardViewEntry } from './view/boardViewEntry';

/** The board's state, in the groups that its hooks return. */
type CardRendererOptions = {
  board: StoredBoardState;
  columns: ReturnType<typeof useColumnCounts>;
  selection: Selection;
  editing: ReturnType<typeof useCardEditing>;
  operations: CardOperations;
  tabs: TabOperations;
  located: ReturnType<typeof useLocatedCard>;
  gallery: ReturnType<typeof useGallery>;
  capture: ReturnType<typeof useCapture>;
  links: ReturnType<typeof useLinkUpdates>;
  plays: ReturnType<typeof usePlayStates>;
  floating: ReturnType<typeof useFloatingPlayers>;
  isPreview: boolean;
  isFullscreen: boolean;
  darkMode: boolean;
  copyWithNote: boolean;
  copySuccessId: string | null;
};

/** The elements that were created for a card, and what they were created with. */
type Drawn = {
  /**
   * The shared props at the last call. They can be newer than those that `card` was created from,
   * since an unchanged card keeps its element.
   */
  board: SharedProps;
  /**
   * The value as the caller passed it, before null gives way to the board's own setting.
   */
  isSingleColumn: boolean | null;
  card: ReactElement<BoardCardProps>;
  slot: ReactElement;
};

/**
 * Returns a function that draws one card. The function stays the same as long as no card may look
 * different. A card of which nothing has changed gets the same React element as before, which React
 * does not render again: typing into one card must not draw a thousand others.
 */
export function useCardRenderer(options: CardRendererOptions): RenderBoardItem {
  const { t } = useTranslation();
  // Nearly every value here is a separate key, so that one changed value is enough to get a new
  // object. The label is among them, so a change of its translation reaches the cards too.
  const board = useSteady({
    ...readSharedProps(options),
    restoreLabel: t('pasteBoard.item.moveBackToBoard'),
  });
  // Created once and kept for the life of the component. The keys are the item objects themselves,
  // not their ids: an edited card that arrives as a new object has no entry and is drawn afresh,
  // and the entry of the old object can be garbage collected.
  const [known] = useState(() => new WeakMap<BoardItem, Drawn>());

  return useCallback(
    (item, isSingleColumn = null) => {
      const before = known.get(item);
      // The column setting is checked as well, because the cache holds one drawing per item. A
      // card drawn with null and then with true must not get its first element back.
      if (before?.board === board && before.isSingleColumn === isSingleColumn) return before.slot;
      const drawn = draw(board, item, isSingleColumn, before);
      known.set(item, drawn);
      return drawn.slot;
    },
    [board, known],
  );
}

/**
 * The label is joined on separately because it comes from a hook, while readSharedProps is a plain
 * function.
 */
type SharedProps = ReturnType<typeof readSharedProps> & { restoreLabel: string };

/** What the cards need of the board's state, except for what differs from card to card. */
function readSharedProps({
  board,
  columns,
  selection,
  editing,
  operations,
  tabs,
  located,
  gallery,
  capture,
  links,
  plays,
  floating,
  isPreview,
  ...others
}: CardRendererOptions) {
  const { isDetail } = located;
  // Each value is listed by itself instead of passing on whole groups, because a group that is a
  // new object at each render would defeat the comparison in useSteady. Sets, maps and functions
  // count as changed only when they are replaced. Later spreads win over earlier keys of the same
  // name.
  return {
    ...others,
    domPrefix: isPreview ? 'board-preview-item-' : 'board-item-',
    archivedTabs: board.archivedTabs,
    showPartitionTag: !isDetail && (board.isArchiveView || board.activeTab === ALL_TAB_ID),
    isDetail,
    isSingleColumn: columns.isSingleColumn,
    isDoubleColumn: columns.isDoubleColumn,
    isSelectMode: selection.isSelectMode,
    selectedItems: selection.selectedItems,
    onToggleSelect: selection.onToggleSelect,
    ...editing.editForm,
    editedId: editing.editedItem?.id ?? null,
    isUnsaved: editing.isUnsaved,
    onStartEditing: editing.onStartEditing,
    onSaveEdit: editing.onSaveEdit,
    onKeepEdit: editing.onKeepEdit,
    onCancelEdit: editing.onCancelEdit,
    onSaveThought: editing.onSaveThought,
    onDelete: operations.onDelete,
    onTogglePin: operations.onTogglePin,
    onToggleTask: operations.onToggleTask,
    onCopyPermalink: operations.onCopyPermalink,
    onToggleArchive: tabs.onToggleArchive,
    onMoveToTab: tabs.onMoveToTab,
    onOpenDetail: located.onOpenDetail,
    onSwitchTab: located.onSwitchTab,
    onShowImagePreview: gallery.onShowImagePreview,
    onCopyToClipboard: capture.copyItemToClipboard,
    onRefreshMetadata: links.refreshItemMetadata,
    getRefreshState: links.getRefreshState,
    ...plays,
    ...floating.cardProps,
  };
}

function draw(
  board: SharedProps,
  item: BoardItem,
  isSingleColumn: boolean | null,
  before?: Drawn,
): Drawn {
  const props = readCardProps(board, item, isSingleColumn);
  const isUnchanged = before && areBoardCardPropsEqual(before.card.props, props);
  // The old element stays, but the new shared props are noted, so that the next call with them
  // returns at once without deriving the props again. `card` keeps its old props, which are the
  // ones that the next comparison has to start from.
  if (isUnchanged) return { ...before, board, isSingleColumn };
  const card = <BoardCard {...props} />;
  // The key sits on the slot because that is the element which the list receives.
  const slot = (
    <BoardCardSlot key={item.id} itemId={item.id}>
      {card}
    </BoardCardSlot>
  );
  return { board, isSingleColumn, card, slot };
}

/**
 * Splits the shared props. The values named here are taken out of `board`, so the spread below
 * does not hand them to the card. What they mean for this one card is passed instead: the whole
 * selection becomes a flag and a position, so that selecting one card leaves these props of
 * unselected cards as they were.
 */
function readCardProps(
  {
    domPrefix,
    selectedItems,
    editedId,
    videoProgress,
    playStates,
    getRefreshState,
    archivedTabs,
    restoreLabel,
    ...board
  }: SharedProps,
  item: BoardItem,
  isSingleColumn: boolean | null = null,
): BoardCardProps {
  const { id } = item;
  const { copySuccessId, floatingMusic, floatingVideo } = board;
  const isEditing = id === editedId;
  const isSelected = selectedItems.has(id);
  const refreshState = getRefreshState(item);
  // Null for any card whose type is not text, which then gets a progress of 0 and no floating
  // video.
  const video = readBoardViewEntry(item).videoInfo;
  // The spread comes first so that the card's own values replace shared ones of the same name,
  // such as isUnsaved and isSingleColumn. The selection order counts from 1 in the order of the
  // set: with 7 and then 3 selected, card 3 gets 2, and 1 once 7 is removed. A column setting of
  // false from the caller also wins over the board's, since only null falls back to it.
  return {
    ...board,
    item,
    domId: domPrefix + id,
    isEditing,
    isUnsaved: isEditing && board.isUnsaved,
    isSelected,
    selectionOrder: isSelected ? [...selectedItems].indexOf(id) + 1 : null,
    isSingleColumn: isSingleColumn ?? board.isSingleColumn,
    archiveRestoreLabel: isItemInArchive(item, archivedTabs) ? restoreLabel : undefined,
    isRefreshingMetadata: refreshState === 'loading',
    metadataRefreshState: refreshState,
    videoProgressTime: (video && videoProgress[video.id]) || 0,
    mediaPlayState: playStates.get(id),
    // Only the copied card gets this id, so that no other card has to be rendered.
    copySuccessId:
      copySuccessId === `${id}` || copySuccessId === `link:${id}` ? copySuccessId : null,
    // Compared by the id of the piece, since several cards may hold the same one.
    floatingMusic:
      floatingMusic && readLinkFacts(item).music?.id === `${floatingMusic.id}`
        ? floatingMusic
        : null,
    floatingVideo: floatingVideo && video?.id === floatingVideo.id ? floatingVideo : null,
    // This is a new function at each call, so comparing it by identity would make any two sets of
    // props differ.
    onOpenDetail: () => board.onOpenDetail(id),
  };
}

/** Returns the same object as long as all its values are the same. */
function useSteady<Values extends object>(values: Values): Values {
  const held = useRef(values);
  // Replaced during the render and not in an effect, so that the caller gets the new values in the
  // same pass. In the first render both sides are the same object.
  if (!isSame(values, held.current)) held.current = values;
  return held.current;
}

function isSame<Values extends object>(values: Values, others: Values): boolean {
  // Goes through the keys of the new object alone, which relies on the caller passing the same set
  // of keys each time. Nested objects are not looked into.
  return (Object.keys(values) as (keyof Values)[]).every((name) =>
    Object.is(values[name], others[name]),
  );
}
