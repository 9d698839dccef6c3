import { memo } from 'react';
import type { BoardItem } from '../../../records/card/boardItem';
import { ScrollArea } from '../../../ui/ScrollArea';
import type { BoardState } from '../../useBoard';
import { BoardEmptyState } from './BoardEmptyState';

type BoardItemListProps = BoardState['listProps'] & {
  /** The number of cards in the current view, of which only the first may be drawn. */
  sortedItemsLength: number;
  isFullscreen: boolean;
  isArchiveView?: boolean;
};

/** The cards of the selected tab, outside the large view. */
export function BoardItemList({
  visibleItems,
  sortedItemsLength,
  mainColumnCount,
  maxAllowedColumns,
  isFullscreen,
  isArchiveView = false,
  renderItem,
  listScrollRef,
  onScroll,
  ...choice
}: BoardItemListProps) {
  return (
    <div data-board-list-surface="" className={`-mx-5 mb-3 min-h-30 ${SURFACE}`}>
      {/* While the large view is open, it shows the cards. */}
      {!isFullscreen && (
        <ScrollArea ref={listScrollRef} axis="managed" onScroll={onScroll} className="h-full">
          {sortedItemsLength ? (
            <Cards
              visibleItems={visibleItems}
              sortedItemsLength={sortedItemsLength}
              renderItem={renderItem}
              columnCount={Math.min(mainColumnCount, maxAllowedColumns)}
              isStack={mainColumnCount === 1}
            />
          ) : (
            <BoardEmptyState {...choice} archived={isArchiveView} />
          )}
        </ScrollArea>
      )}
    </div>
  );
}

type FullscreenBoardListProps = Omit<BoardItemListProps, 'isFullscreen'> & {
  columnCount: number;
  isArchiveView: boolean;
};

export function FullscreenBoardList({
  columnCount,
  visibleItems,
  sortedItemsLength,
  renderItem,
  isArchiveView,
  listScrollRef,
  onScroll,
  ...choice
}: FullscreenBoardListProps) {
  return (
    <div
      data-board-list-surface=""
      className={`min-h-0 bg-surface transition-colors duration-300 ${SURFACE}`}
    >
      <ScrollArea ref={listScrollRef} axis="managed" onScroll={onScroll} className="h-full">
        {visibleItems.length ? (
          <Cards
            isLarge
            visibleItems={visibleItems}
            sortedItemsLength={sortedItemsLength}
            renderItem={renderItem}
            columnCount={columnCount}
            isStack={columnCount === 1}
          />
        ) : (
          <BoardEmptyState {...choice} archived={isArchiveView} />
        )}
      </ScrollArea>
    </div>
  );
}

/**
 * The lower edge of the list fades out, which shows that more cards follow. The line that is being written
 * stays above it.
 */
const SURFACE =
  '*:scroll-pb-10 relative flex-1 overflow-hidden after:pointer-events-none after:absolute after:inset-x-0 after:bottom-0 after:h-5 after:bg-linear-to-t after:from-surface after:to-transparent';

type CardsProps = Pick<BoardItemListProps, 'visibleItems' | 'sortedItemsLength' | 'renderItem'> & {
  columnCount: number;
  /** A single column in the middle, whose cards show more of their content. */
  isStack: boolean;
  isLarge?: boolean;
};

/** Memoised, so that typing into the search or the composer renders no card again. */
const Cards = memo(function Cards({
  visibleItems,
  sortedItemsLength,
  renderItem,
  columnCount,
  isStack,
  isLarge = false,
}: CardsProps) {
  const look = isStack
    ? { frame: 'px-5 md:px-8', row: 'mx-auto max-w-3xl', column: 'pb-20', gap: 'gap-4' }
    : isLarge
      ? { frame: 'px-4 pb-20 md:px-8', row: 'mx-auto max-w-[2000px] gap-6', gap: 'gap-6' }
      : { frame: 'px-5 pb-20', row: 'gap-4', gap: 'gap-4' };
  return (
    <div className={`pt-1 ${look.frame}`}>
      <div className={`flex items-start ${look.row}`}>
        {Array.from({ length: columnCount }, (_, column) => (
          <div
            // biome-ignore lint/suspicious/noArrayIndexKey: a column is nothing but its place.
            key={column}
            data-board-column
            className={`flex min-w-0 flex-1 flex-col ${look.gap} ${look.column ?? ''}`}
          >
            {groupCards(visibleItems, sortedItemsLength, column, columnCount).map(
              ([group, items]) => (
                <CardGroup
                  key={group}
                  items={items}
                  renderItem={renderItem}
                  isStack={isStack}
                  gap={look.gap}
                />
              ),
            )}
          </div>
        ))}
      </div>
    </div>
  );
});

type CardGroupProps = Pick<CardsProps, 'renderItem' | 'isStack'> & {
  items: readonly BoardItem[];
  gap: string;
};

/** Memoised, since scrolling adds a card to one group in each frame, which must not cost more with each card. */
const CardGroup = memo(function CardGroup({ items, renderItem, isStack, gap }: CardGroupProps) {
  return (
    <div
      style={{ containIntrinsicHeight: `auto ${items.length * CARD_PX}px` }}
      className={`flex flex-col [content-visibility:auto] ${gap}`}
    >
      {items.map((item) => renderItem(item, isStack || null))}
    </div>
  );
}, isSameGroup);

function isSameGroup(before: CardGroupProps, now: CardGroupProps): boolean {
  return (
    before.renderItem === now.renderItem &&
    before.isStack === now.isStack &&
    before.gap === now.gap &&
    before.items.length === now.items.length &&
    before.items.every((item, place) => item === now.items[place])
  );
}

const CARDS_IN_GROUP = 16;
/** The assumed height of a card that was never rendered. */
const CARD_PX = 176;

/**
 * The browser skips groups of cards out of sight. To check hundreds of single cards would slow down
 * each frame of a scroll. The groups are counted from the last card, so that a new first card doesn't
 * change them.
 */
function groupCards(
  items: readonly BoardItem[],
  total: number,
  column: number,
  columnCount: number,
): [number, BoardItem[]][] {
  const groups = new Map<number, BoardItem[]>();
  for (let place = column; place < items.length; place += columnCount) {
    const item = items[place] as BoardItem;
    const group = Math.floor((total - 1 - place) / (CARDS_IN_GROUP * columnCount));
    const others = groups.get(group);
    if (others) others.push(item);
    else groups.set(group, [item]);
  }
  return [...groups];
}
