import { memo } from 'react';
import { ScrollArea } from '../../../ui/ScrollArea';
import type { BoardItemListProps, FullscreenBoardOverlayProps } from '../../boardProps';
import { BoardEmptyState } from './BoardEmptyState';

/** The cards of the current view, in the board's own card. */
export function BoardItemList({
  visibleItems,
  sortedItemsLength,
  mainColumnCount,
  maxAllowedColumns,
  isFullscreen,
  searchQuery,
  isArchiveView = false,
  renderItem,
  listScrollRef,
  onScroll,
}: BoardItemListProps) {
  return (
    <div data-board-list-surface="" className={`-mx-5 mb-3 min-h-30 ${SURFACE}`}>
      {/* The large view shows them meanwhile. */}
      {!isFullscreen && (
        <ScrollArea ref={listScrollRef} axis="managed" onScroll={onScroll} className="h-full">
          {sortedItemsLength ? (
            <Cards
              visibleItems={visibleItems}
              renderItem={renderItem}
              columnCount={Math.min(mainColumnCount, maxAllowedColumns)}
              isStack={mainColumnCount === 1}
            />
          ) : (
            <BoardEmptyState searchQuery={searchQuery} archived={isArchiveView} />
          )}
        </ScrollArea>
      )}
    </div>
  );
}

type FullscreenBoardListProps = Pick<
  FullscreenBoardOverlayProps,
  'visibleItems' | 'renderItem' | 'listScrollRef' | 'onScroll'
> & { columnCount: number; searchQuery: string; isArchiveView: boolean };

export function FullscreenBoardList({
  columnCount,
  visibleItems,
  renderItem,
  searchQuery,
  isArchiveView,
  listScrollRef,
  onScroll,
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
            renderItem={renderItem}
            columnCount={columnCount}
            isStack={columnCount === 1}
          />
        ) : (
          <BoardEmptyState searchQuery={searchQuery} archived={isArchiveView} />
        )}
      </ScrollArea>
    </div>
  );
}

/** The last cards in sight fade, so that one sees that more of them follow. */
const SURFACE =
  'relative flex-1 overflow-hidden after:pointer-events-none after:absolute after:inset-x-0 after:bottom-0 after:h-5 after:bg-linear-to-t after:from-surface after:to-transparent';

type CardsProps = Pick<BoardItemListProps, 'visibleItems' | 'renderItem'> & {
  columnCount: number;
  /** One column in the middle, in which cards show more of themselves. */
  isStack: boolean;
  isLarge?: boolean;
};

/** Typing into the search or the composer draws none of them again. */
const Cards = memo(function Cards({
  visibleItems,
  renderItem,
  columnCount,
  isStack,
  isLarge = false,
}: CardsProps) {
  if (isStack) {
    return (
      <div className="flex flex-col gap-4 px-5 pt-1 pb-20 md:px-8">
        {visibleItems.map((item) => (
          <div key={item.id} className="mx-auto w-full max-w-3xl">
            {renderItem(item, true)}
          </div>
        ))}
      </div>
    );
  }
  const look = isLarge
    ? { row: 'mx-auto max-w-[2000px] gap-6', column: 'gap-6' }
    : { row: 'gap-4', column: 'gap-4' };
  return (
    <div className={isLarge ? 'px-4 pt-1 pb-20 md:px-8' : 'px-5 pt-1 pb-20'}>
      <div className={`flex items-start ${look.row}`}>
        {Array.from({ length: columnCount }, (_, column) => (
          <div
            // biome-ignore lint/suspicious/noArrayIndexKey: a column is nothing but its place.
            key={column}
            data-board-column
            className={`flex min-w-0 flex-1 flex-col ${look.column}`}
          >
            {visibleItems
              .filter((_item, index) => index % columnCount === column)
              .map((item) => renderItem(item))}
          </div>
        ))}
      </div>
    </div>
  );
});
