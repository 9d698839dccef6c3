/*
 * Renders the board in three nested steps: a task data provider, a thin layer that reads the
 * upload user id, and a memoized component that lays everything out. That component calls
 * `useBoard` once and hands slices of the result to the header, list, command bar, large view,
 * dialogs and players, so they share one state. It shows either the detail page of one card or the
 * normal view, with the large view beside them in the same card host provider. Changes travel back
 * through the callbacks in those same slices.
 */
import { memo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { isItemInArchive } from '../records/card/boardArchive';
import { isItemInPartition } from '../records/card/itemPartition';
import { BoardItemsContext } from '../references/BoardItemsContext';
import { TaskDataProvider } from '../tasks/TaskDataProvider';
import { Card } from '../ui/Card';
import { Toast } from '../ui/Toast';
import { BoardDropOverlay } from './capture/BoardDropOverlay';
import { useUploadUserId } from './capture/useUploadUserId';
import { BoardCardHostProvider, BoardCardHosts } from './card/BoardCardHosts';
import { BoardItemDetailPage } from './card/BoardItemDetailPage';
import { BoardCommandBar } from './chrome/bar/BoardCommandBar';
import { TabContextMenu } from './chrome/bar/TabContextMenu';
import { BoardModals } from './chrome/dialogs/BoardModals';
import { UndoToast } from './chrome/dialogs/UndoToast';
import { FullscreenBoardOverlay } from './chrome/FullscreenBoardOverlay';
import { BoardHeader } from './chrome/header/BoardHeader';
import { BoardItemList } from './chrome/list/BoardItemList';
import { BoardGalleryModal } from './gallery/BoardGalleryModal';
import { ImageLightbox } from './gallery/ImageLightbox';
import { FloatingPlayers } from './media/FloatingPlayers';
import { type PasteBoardProps, useBoard } from './useBoard';

/** The board: cards with texts, links and pictures, which can be sorted into tabs and searched. */
export default function PasteBoard(props: PasteBoardProps) {
  // The provider has to sit above `AccountBoard`, because a hook only sees context from components
  // above the one that calls it. A hook called in this function would run outside the provider.
  return (
    <TaskDataProvider playSound={props.playSound}>
      <AccountBoard {...props} />
    </TaskDataProvider>
  );
}

/**
 * Reads the account outside of the board: every sync changes it, and would otherwise render all
 * cards again.
 */
function AccountBoard(props: PasteBoardProps) {
  // `uploadUserId` is a string or null, which `memo` compares by value, so a render here that
  // yields the same id stops before `Board`.
  return <Board {...props} uploadUserId={useUploadUserId()} />;
}

/**
 * `memo` compares the props shallowly: a caller that passes a new callback or object on each
 * render makes the whole board render each time. State changed inside `useBoard` still renders it.
 */
const Board = memo(function Board(props: PasteBoardProps & { uploadUserId: string | null }) {
  // The defaults apply to these local names only. `useBoard` below receives the original props,
  // where `isFullscreen` may still be undefined.
  const { playSound, isWidgetMode, isFullscreen = false, allowFullscreen = true } = props;
  const { t } = useTranslation();
  // The normal view and the large view both draw from this one result. A second call would give
  // one of them its own hook state, and the two could drift apart.
  const state = useBoard(props);
  const { board, dialogs, editing, gallery, history, located, operations, picker, tabs } = state;
  const { headerProps, listProps, commandBarProps, toggleFullscreen } = state;
  const { items, archivedTabs, isArchiveView } = board;

  // The open flags live here rather than in the header, so they survive while the detail page
  // replaces it. The normal and the large view have separate panel flags; opening one leaves the
  // other as it was.
  const [isMenuOpen, setMenuOpen] = useState(false);
  const [isPanelOpen, setPanelOpen] = useState(false);
  const [isLargePanelOpen, setLargePanelOpen] = useState(false);
  // Null while the menu belongs to no tab, and the check for archived contents then stops before
  // it looks at a card. Otherwise a single card has to be both in this tab and in the archive: a
  // tab with three cards, one of them archived, gives true, and an empty board gives false.
  const menuTab = tabs.tabContextMenu.tab;

  // In the large view the normal one stays mounted, only invisible and hidden from assistive
  // technology, so its component state is kept. The dialogs, menu, gallery and toasts are siblings
  // of the `Card`, because inside it they would inherit that hiding. The undo message's key joins
  // two values: with a newest change of 7, entering the large view turns "7 false" into "7 true",
  // and React mounts a new toast.
  return (
    <BoardItemsContext value={items}>
      <Card
        ref={state.rootRef}
        data-board-media-surface=""
        data-edge-module-surface={isWidgetMode || undefined}
        aria-hidden={isFullscreen || undefined}
        className={`relative flex h-full flex-col overflow-hidden ${isFullscreen ? 'invisible' : ''} ${
          isWidgetMode ? 'rounded-none border-0 shadow-none' : ''
        }`}
        {...picker.handlers}
      >
        <BoardDropOverlay isActive={state.isDraggingOver && !isFullscreen} />
        <BoardCardHostProvider isGrowing={state.isGrowing}>
          {located.isDetail ? (
            <BoardItemDetailPage
              isLoaded
              hideNavigation={props.previewItemId != null}
              item={located.detailItem}
              onBack={located.leaveDetail}
              onOpenPartition={located.onOpenPartition}
              renderItem={listProps.renderItem}
              onSave={editing.onSaveEdit}
              isEditing={editing.editedItem !== null}
            />
          ) : (
            <>
              <BoardHeader
                {...headerProps}
                titleControl={props.titleControl}
                itemsLength={items.length}
                isFullscreen={isFullscreen}
                onToggleFullscreen={allowFullscreen ? toggleFullscreen : undefined}
                showHeaderMoreMenu={isMenuOpen}
                setShowHeaderMoreMenu={setMenuOpen}
                isViewOptionsOpen={isPanelOpen}
                setIsViewOptionsOpen={setPanelOpen}
              />
              <BoardItemList
                {...listProps}
                isFullscreen={isFullscreen}
                isArchiveView={isArchiveView}
                sortedItemsLength={headerProps.sortedItemsLength}
              />
              <BoardCommandBar
                {...commandBarProps}
                // While the large view is open, its own field holds the text.
                draftInputRef={isFullscreen ? ignore : commandBarProps.draftInputRef}
                playSound={playSound}
                isDragEnabled={!commandBarProps.isTouchDevice}
              />
            </>
          )}
          <BoardCardHosts />
          {/* Within the provider, so that the cards keep their elements when they move into the
              large view. */}
          <FullscreenBoardOverlay
            {...listProps}
            isOpen={isFullscreen}
            overlayRef={state.overlayRef}
            isDraggingOver={state.isDraggingOver}
            onToggleFullscreen={toggleFullscreen}
            headerProps={{
              ...headerProps,
              isFullscreenViewOptionsOpen: isLargePanelOpen,
              setIsFullscreenViewOptionsOpen: setLargePanelOpen,
            }}
            activeArchivedTab={board.activeTab}
            commandCenterProps={commandBarProps}
          />
        </BoardCardHostProvider>
        {picker.popup}
      </Card>
      <BoardModals
        {...tabs}
        {...operations}
        modalState={dialogs.modalState}
        closeModals={dialogs.closeModals}
        tabs={[t('pasteBoard.tabs.all'), ...board.userTabs]}
      />
      <TabContextMenu
        {...tabs}
        isArchived={isArchiveView}
        hasArchivedContents={
          menuTab !== null &&
          items.some(
            (item) => isItemInPartition(item, menuTab) && isItemInArchive(item, archivedTabs),
          )
        }
      />
      {gallery.isGalleryOpen && (
        <BoardGalleryModal
          imageItems={gallery.imageItems}
          onClose={gallery.closeGallery}
          onShowImagePreview={gallery.onShowImagePreview}
        />
      )}
      <ImageLightbox {...gallery} />
      <FloatingPlayers {...state.floatingPlayers} />
      {/* The key changes with the large view, which disables everything that was on the page
          before: the message has to be created anew to be usable. */}
      <UndoToast key={`${history.newestChange} ${isFullscreen}`} {...history.undoToast} />
      {dialogs.toast && <Toast {...dialogs.toast} onClose={dialogs.closeToast} />}
    </BoardItemsContext>
  );
});

/**
 * Defined once outside the component because React detaches and reattaches a callback ref whenever
 * its identity changes, which an inline function would cause on every render.
 */
const ignore = () => {};
