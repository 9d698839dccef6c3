/*
 * Draws the board over the whole window through a body portal: a backdrop and, while the view is
 * open, a toolbar, the card list and the command bar below one another. It keeps no state of its
 * own. Props named in the component serve the frame, the toolbar or the bar, and the rest go on to
 * the list. Leaving is only reported by `onToggleFullscreen(false)`, so the view stays until the
 * caller turns `isOpen` off.
 */
import type { Ref } from 'react';
import { useTranslation } from 'react-i18next';
import { ARCHIVED_PARTITION_ID } from '../../records/card/boardArchive';
import { maximizedCardClass } from '../../ui/Card';
import { PreviewBackdrop } from '../../ui/PreviewBackdrop';
import { BodyPortal } from '../card/BodyPortal';
import type { BoardState } from '../useBoard';
import { FullscreenCommandBar } from './bar/BoardCommandBar';
import { FullscreenBoardToolbar, type LargeHeaderProps } from './header/BoardHeader';
import { FullscreenBoardList } from './list/BoardItemList';

/**
 * Whatever the component does not take out by name reaches the list, so a new prop that the list
 * should not get has to be named there too.
 */
type FullscreenBoardOverlayProps = BoardState['listProps'] & {
  isOpen: boolean;
  /**
   * Set on the inner, labelled section, and null again once the view closes.
   */
  overlayRef: Ref<HTMLElement>;
  /** Whether the user drags something over the page that the board would take. */
  isDraggingOver: boolean;
  onToggleFullscreen: (isFullscreen: boolean) => void;
  headerProps: LargeHeaderProps;
  /**
   * Only compared with the archive's id; with any other tab the list draws its normal view.
   */
  activeArchivedTab: string;
  commandCenterProps: BoardState['commandBarProps'];
};

/** The large view: the board in the whole window. The board's module stays below it. */
export function FullscreenBoardOverlay({
  isOpen,
  overlayRef,
  isDraggingOver,
  onToggleFullscreen,
  headerProps,
  activeArchivedTab,
  commandCenterProps,
  ...list
}: FullscreenBoardOverlayProps) {
  const { t } = useTranslation();
  // The list gets the smaller of the chosen and the allowed column count. A maximum of 0 or none
  // sets no limit: 3 columns with a maximum of 2 give 2, with 0 they stay 3.
  return (
    <BodyPortal>
      <PreviewBackdrop active={isOpen} className="z-(--layer-maximized)" />
      {isOpen && (
        <section
          data-board-fullscreen=""
          data-board-media-surface=""
          className="fixed inset-0 z-(--layer-maximized) overflow-hidden"
        >
          <section
            ref={overlayRef}
            data-card-expansion-content
            aria-label={t('pasteBoard.title')}
            className={`relative flex flex-col overflow-hidden bg-surface text-ink ${maximizedCardClass}`}
          >
            {isDraggingOver && (
              <div className="pointer-events-none absolute inset-4 z-(--layer-lifted) grid place-items-center rounded-card border-4 border-accent border-dashed bg-accent-soft/80 font-semibold text-accent-ink backdrop-blur-sm transition-opacity duration-200 starting:opacity-0">
                {t('pasteBoard.actions.releaseToAdd')}
              </div>
            )}
            <FullscreenBoardToolbar {...headerProps} onExit={() => onToggleFullscreen(false)} />
            <FullscreenBoardList
              {...list}
              columnCount={Math.min(list.fullscreenColumnCount, list.maxAllowedColumns || Infinity)}
              sortedItemsLength={headerProps.sortedItemsLength}
              isArchiveView={activeArchivedTab === ARCHIVED_PARTITION_ID}
            />
            <div className="mx-auto w-full max-w-3xl px-4 pt-2 pb-4">
              <FullscreenCommandBar {...commandCenterProps} />
            </div>
          </section>
        </section>
      )}
    </BodyPortal>
  );
}
