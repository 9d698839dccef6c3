import { type ReactElement, useCallback, useRef, useState } from 'react';
import { isItemInArchive } from '../records/card/boardArchive';
import type { BoardItem, BoardItemId } from '../records/card/boardItem';
import { readLinkFacts } from '../records/card/linkFacts';
import type { BoardCardProps, CardEditForm, RenderBoardItem, VideoProgress } from './boardProps';
import { BoardCard } from './card/BoardCard';
import { BoardCardSlot } from './card/BoardCardHosts';
import { readBoardViewEntry } from './view/boardViewEntry';

/** What differs from card to card. */
type OwnProps =
  | 'item'
  | 'domId'
  | 'isSelected'
  | 'selectionOrder'
  | 'isEditing'
  | 'isSingleColumn'
  | 'isRefreshingMetadata'
  | 'metadataRefreshState'
  | 'archiveRestoreLabel'
  | 'onOpenDetail'
  | 'videoProgressTime'
  | 'mediaPlayState'
  | keyof CardEditForm;

type CardRendererOptions = Omit<BoardCardProps, OwnProps> & {
  isSingleColumn: boolean;
  /** Before the id in the name of the card's element. */
  domPrefix: string;
  selectedItems: ReadonlySet<BoardItemId>;
  editedId: BoardItemId | null;
  editForm: CardEditForm;
  /** What the other cards get instead. */
  idleForm: CardEditForm;
  videoProgress: Readonly<Record<string, VideoProgress>>;
  playStates: ReadonlyMap<BoardItemId, boolean>;
  getRefreshState: (item: BoardItem) => BoardCardProps['metadataRefreshState'];
  archivedTabs: readonly string[];
  /** How a card of the archive is called back. */
  restoreLabel: string;
  onOpenDetail: (id: BoardItemId) => void;
};

/** What was drawn of a card, and for which board. */
type Drawn = {
  board: CardRendererOptions;
  isSingleColumn: boolean | null;
  card: ReactElement<BoardCardProps>;
  slot: ReactElement;
};

/**
 * Draws one card. The answered function stays the same while no card may look different, and a card
 * of which nothing has changed gets the very element that it had, which React passes by: whoever
 * types into one card does not draw a thousand others.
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
  const { onOpenDetail, ...props } = readCardProps(board, item, isSingleColumn);
  const isUnchanged = before && isSame(props, before.card.props);
  if (isUnchanged) return { ...before, board, isSingleColumn };
  const card = <BoardCard {...props} onOpenDetail={onOpenDetail} />;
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
    editForm,
    idleForm,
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
    ...(isEditing ? editForm : idleForm),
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
    // What goes on at one card is none of the others' business.
    copySuccessId:
      copySuccessId === `${id}` || copySuccessId === `link:${id}` ? copySuccessId : null,
    // Another card may hold the same piece.
    floatingMusic:
      floatingMusic && readLinkFacts(item).music?.id === `${floatingMusic.id}`
        ? floatingMusic
        : null,
    floatingVideo: floatingVideo && video?.id === floatingVideo.id ? floatingVideo : null,
    onOpenDetail: () => board.onOpenDetail(id),
  };
}

/** The same object for as long as all in it is the same. */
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
