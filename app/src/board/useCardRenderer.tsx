import { type ReactElement, useCallback, useRef, useState } from 'react';
import { isItemInArchive } from '../records/card/boardArchive';
import type { BoardItem, BoardItemId } from '../records/card/boardItem';
import { readLinkFacts } from '../records/card/linkFacts';
import type { BoardCardProps, RenderBoardItem, SharedCardProps, VideoProgress } from './boardProps';
import { areBoardCardPropsEqual } from './card/areBoardCardPropsEqual';
import { BoardCard } from './card/BoardCard';
import { BoardCardSlot } from './card/BoardCardHosts';
import { readBoardViewEntry } from './view/boardViewEntry';

type CardRendererOptions = SharedCardProps & {
  /** Stands before the card's id in the id of its element. */
  domPrefix: string;
  selectedItems: ReadonlySet<BoardItemId>;
  editedId: BoardItemId | null;
  videoProgress: Readonly<Record<string, VideoProgress>>;
  playStates: ReadonlyMap<BoardItemId, boolean>;
  getRefreshState: (item: BoardItem) => BoardCardProps['metadataRefreshState'];
  archivedTabs: readonly string[];
  /** The label for bringing a card back from the archive. */
  restoreLabel: string;
  onOpenDetail: (id: BoardItemId) => void;
};

/** The elements that were created for a card, and the options that they were created with. */
type Drawn = {
  board: CardRendererOptions;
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
  const board = useSteady(options);
  const [known] = useState(() => new WeakMap<BoardItem, Drawn>());

  return useCallback(
    (item, isSingleColumn = null) => {
      const before = known.get(item);
      if (before?.board === board && before.isSingleColumn === isSingleColumn) return before.slot;
      const drawn = draw(board, item, isSingleColumn, before);
      known.set(item, drawn);
      return drawn.slot;
    },
    [board, known],
  );
}

function draw(
  board: CardRendererOptions,
  item: BoardItem,
  isSingleColumn: boolean | null,
  before?: Drawn,
): Drawn {
  const props = readCardProps(board, item, isSingleColumn);
  const isUnchanged = before && areBoardCardPropsEqual(before.card.props, props);
  if (isUnchanged) return { ...before, board, isSingleColumn };
  const card = <BoardCard {...props} />;
  const slot = (
    <BoardCardSlot key={item.id} itemId={item.id}>
      {card}
    </BoardCardSlot>
  );
  return { board, isSingleColumn, card, slot };
}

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
  }: CardRendererOptions,
  item: BoardItem,
  isSingleColumn: boolean | null = null,
): BoardCardProps {
  const { id } = item;
  const { copySuccessId, floatingMusic, floatingVideo } = board;
  const isEditing = id === editedId;
  const isSelected = selectedItems.has(id);
  const refreshState = getRefreshState(item);
  const video = readBoardViewEntry(item).videoInfo;
  return {
    ...board,
    item,
    domId: domPrefix + id,
    isEditing,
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
    onOpenDetail: () => board.onOpenDetail(id),
  };
}

/** Returns the same object as long as all its values are the same. */
function useSteady<Values extends object>(values: Values): Values {
  const held = useRef(values);
  if (!isSame(values, held.current)) held.current = values;
  return held.current;
}

function isSame<Values extends object>(values: Values, others: Values): boolean {
  return (Object.keys(values) as (keyof Values)[]).every((name) =>
    Object.is(values[name], others[name]),
  );
}
