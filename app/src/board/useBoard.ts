/*
 * Builds the state of a board by calling its hooks in order of dependence, each taking what it
 * needs from earlier ones. The stored board comes first, the editing hook supplies the items to
 * show from it, and the view turns these into the sorted and visible ones. Tabs, card operations
 * and capture share the same board and history objects. At the end, one function draws the cards,
 * and the results are bundled into props for the header, the list and the command bar. A hook
 * can't be moved above those whose results it is given.
 */
import { type SyntheticEvent, useRef, useState } from 'react';
import { useFlashId } from '../hooks/useFlashId';
import { useModal } from '../hooks/useModal';
import { useSessionDraft } from '../hooks/useSessionDraft';
import { useIsDark } from '../hooks/useTheme';
import { useTouchDevice } from '../hooks/useTouchDevice';
import type { BoardItemId } from '../records/card/boardItem';
import { useReferencePicker } from '../references/picker/useReferencePicker';
import { awaitNextEntry } from '../services/useUndoKey';
import type { ModuleProps } from '../ui/moduleProps';
import { useModuleFullscreenToggle } from '../ui/useModuleFullscreenToggle';
import { usePendingFocus } from '../ui/usePendingFocus';
import { useCapture } from './capture/useCapture';
import { useLinkUpdates } from './capture/useLinkUpdates';
import { useFloatingPlayers } from './media/useFloatingPlayers';
import { goToPlace, readPlace } from './state/listPlace';
import { useArchiveView } from './state/useArchiveView';
import { useBoardDialogs } from './state/useBoardDialogs';
import { useBoardHistory } from './state/useBoardHistory';
import { type BoardShortcuts, useBoardKeys } from './state/useBoardKeys';
import { useBoardView } from './state/useBoardView';
import { useCardEditing, useLeftForm } from './state/useCardEditing';
import { useCardKeys } from './state/useCardKeys';
import { useCardOperations } from './state/useCardOperations';
import { useColumnCounts } from './state/useColumnCounts';
import { useGallery } from './state/useGallery';
import { useListScroll } from './state/useListScroll';
import { useLocatedCard } from './state/useLocatedCard';
import { useNextCardFocus } from './state/useNextCardFocus';
import { usePlayStates } from './state/usePlayStates';
import { useSelection } from './state/useSelection';
import { useStoredBoard } from './state/useStoredBoard';
import { useTabDrag } from './state/useTabDrag';
import { useTabOperations } from './state/useTabOperations';
import { useTabStrip } from './state/useTabStrip';
import { useCardRenderer } from './useCardRenderer';

/**
 * The uploadUserId is not part of these props. The hook asks for it separately and without a
 * default, so that a caller has to decide on it, even if only by passing null.
 */
export type PasteBoardProps = Pick<
  ModuleProps,
  | 'playSound'
  | 'isLayoutEditing'
  | 'pendingFocus'
  | 'onFocusApplied'
  | 'isWidgetMode'
  | 'titleControl'
> & {
  /**
   * Whether the board fills the window. The parent holds this state and is asked to change it by
   * `onToggleFullscreen`.
   */
  isFullscreen?: boolean;
  onToggleFullscreen?: (isFullscreen: boolean) => void;
  allowFullscreen?: boolean;
  /** The user's theme, or the one that is shown. */
  darkMode?: string;
  compressImages?: boolean;
  /** Whether copying a card's text also copies the thoughts about it. */
  copyWithNote?: boolean;
  shortcuts?: BoardShortcuts;
  /** The only card to show, for a preview of it. */
  previewItemId?: BoardItemId | null;
};

/** Holds all state of one board in one window, and puts it together for the components that show it. */
export function useBoard({
  playSound,
  isLayoutEditing = false,
  pendingFocus,
  onFocusApplied,
  isWidgetMode = false,
  isFullscreen = false,
  onToggleFullscreen,
  darkMode,
  compressImages = true,
  copyWithNote = true,
  shortcuts = NO_SHORTCUTS,
  previewItemId = null,
  uploadUserId,
}: PasteBoardProps & { uploadUserId: string | null }) {
  const isTouchDevice = useTouchDevice();
  // Compared with null rather than tested for truth, so that an id of 0 would count as a preview
  // too.
  const isPreview = previewItemId !== null;

  const rootRef = useRef<HTMLElement>(null);
  const overlayRef = useRef<HTMLElement>(null);
  const listRef = useRef<HTMLElement>(null);
  // The element that shows the board: the large view while it is open, else the board's module.
  const [surfaceRef] = useState(() => ({
    // A getter, so that hooks which hold on to this object find the element that is shown at the
    // moment they ask. The state keeps the object itself the same in every render.
    get current() {
      return overlayRef.current ?? rootRef.current;
    },
  }));
  // Called before the other hooks, so that the browser computes the layout of the changed page only
  // once.
  useModal(isFullscreen, overlayRef, () => toggleFullscreen(false));
  const showFullscreen = useModuleFullscreenToggle(
    isFullscreen,
    onToggleFullscreen,
    rootRef,
    overlayRef,
  );
  const toggleFullscreen = (next: boolean) => {
    // Has to be read before the switch, while the list still has its old layout. Afterwards
    // goToPlace gets the ref and not the element, so it isn't tied to the one that was measured
    // here.
    const place = readPlace(listRef.current);
    showFullscreen(next);
    goToPlace(listRef, place);
  };

  const board = useStoredBoard();
  const { items, isArchiveView } = board;
  const dialogs = useBoardDialogs();
  // Two handles for the same input: field is used here to focus it, while draftInputRef is handed
  // to the command bar.
  const [input, setInput, field, draftInputRef] = useSessionDraft('nefo-board-input-draft');
  const history = useBoardHistory({
    board,
    playSound,
    surfaceRef,
    showToast: dialogs.showToast,
    followSentText(text, isRedo) {
      // The field is changed only if it still holds what the step left there. After "milk" was
      // sent, undo puts it back into the empty field, and redo empties the field if it still says
      // "milk". Anything else the user has typed meanwhile stays.
      if (input === (isRedo ? text : '')) setInput(isRedo ? '' : text);
    },
  });
  const links = useLinkUpdates({ ...board, isPreview });
  const editing = useCardEditing({
    board,
    history,
    playSound,
    previewItemId,
    onNewLink: ({ id, content }) => links.fetchItemMetadataNow(id, content),
  });
  const { shownItems, writtenIds } = editing;
  // The board with the items of the editing hook in place of the stored ones. The view and the
  // located card work with it, while the selection, the gallery and the operations get the stored
  // items.
  const shownBoard = { ...board, items: shownItems, writtenIds };
  const view = useBoardView({ board: shownBoard, isFullscreen, isTouchDevice, listRef });
  const { sortedItems, visibleItems } = view;
  const selection = useSelection(items, { ...board, isFullscreen });
  const located = useLocatedCard({ board: shownBoard, view, surfaceRef, previewItemId });
  const { isDetail, detailItem } = located;
  // With a card open in detail, that one is the only card passed on, whatever the list contains.
  useLeftForm(editing, detailItem ? [detailItem] : sortedItems);
  const archive = useArchiveView({ board, view, selection, listRef, surfaceRef });
  const leaveCard = useNextCardFocus(surfaceRef, sortedItems, isArchiveView);
  const gallery = useGallery(items);
  const plays = usePlayStates();
  const floating = useFloatingPlayers(isWidgetMode, previewItemId);

  const [isTabsExpanded, setIsTabsExpanded] = useState(false);
  const drag = useTabDrag(board, isTabsExpanded, playSound);
  const [copySuccessId, showCopied] = useFlashId<string>();
  // Shared by the capture and the scrolling of the list. As a ref, it can be set without another
  // render.
  const lastAddedId = useRef<BoardItemId | null>(null);
  const capture = useCapture({
    board,
    history,
    surfaceRef,
    isPreview,
    isDetail,
    isLayoutEditing,
    compressImages,
    uploadUserId,
    lastAddedId,
    playSound,
    isTabDragged: drag.draggedTab !== null,
    isSearchFocused: view.isSearchFocused,
    // Added on a new line, so that a draft is not overwritten: "tea" in the field and "milk" to
    // keep become two lines. An empty field gets the text without a leading line break.
    keepText: (text) => setInput(input ? `${input}\n${text}` : text),
    fetchItemMetadataNow: links.fetchItemMetadataNow,
    showToast: dialogs.showToast,
    showCopied,
  });

  const tabs = useTabOperations({ board, history, dialogs, selection, leaveCard, playSound });
  const operations = useCardOperations({
    board,
    view,
    history,
    dialogs,
    selection,
    leaveCard,
    copyWithNote,
    showCopied,
    playSound,
    copyItemToClipboard: capture.copyItemToClipboard,
  });

  const columns = useColumnCounts(rootRef, isFullscreen, isTouchDevice);
  useListScroll({
    listRef,
    surfaceRef,
    isSingleColumn: columns.isSingleColumn,
    lastAddedId,
    view,
    itemCount: items.length,
  });

  const focusComposer = () => field.current?.focus();
  usePendingFocus({ pendingFocus, onFocusApplied }, focusComposer);
  useCardKeys(surfaceRef, isDetail);
  const endSelection = selection.isSelectMode ? selection.onExitSelectMode : undefined;
  // In the large view, leave closes that view, even while cards are being selected. Outside it,
  // leave ends the selection, and without one it is undefined.
  useBoardKeys({
    surfaceRef,
    shortcuts,
    isDetail,
    focusComposer: isWidgetMode ? focusComposer : undefined,
    leave: isFullscreen ? () => toggleFullscreen(false) : endSelection,
    stepTab: tabs.stepTab,
  });

  const picker = useReferencePicker(
    {
      boardInput: setInput,
      boardText: editing.editForm.setEditText,
      // A card can have several thoughts, so the field itself tells by its data attribute which
      // one the text belongs to.
      boardThought: (text, { dataset }) => editing.changeThought(dataset.thoughtId, text),
    },
    items,
  );

  /** A form may cover the list, where the cards that are found have to be seen. */
  const saveFormBefore =
    <Value>(change: (value: Value) => void) =>
    (value: Value) => {
      // After a press on a control, the search hears that it has lost the caret only when a form has taken it.
      if (value) editing.onSaveEdit();
      // Runs in both cases. A falsy value, such as false when the search loses the focus, only
      // skips the saving.
      change(value);
    };

  // Called after all the hooks whose results it takes, since it joins them for the drawing of a
  // single card.
  const renderItem = useCardRenderer({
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
    isFullscreen,
    darkMode: useIsDark(darkMode),
    copyWithNote,
    copySuccessId,
  });

  // In the groups below, a later entry replaces an earlier one of the same name. The two wrapped
  // setters in headerProps therefore have to stand after the spread of view, or its plain ones
  // would win and an open form would not be saved.
  return {
    rootRef,
    overlayRef,
    board,
    dialogs,
    history,
    editing,
    located,
    gallery,
    tabs,
    operations,
    picker,
    toggleFullscreen,
    isGrowing: view.isGrowing,
    isDraggingOver: capture.isDraggingOver,
    floatingPlayers: { ...floating.players, ...plays },
    headerProps: {
      ...view,
      setIsSearchFocused: saveFormBefore(view.setIsSearchFocused),
      setFilterMode: saveFormBefore(view.setFilterMode),
      ...selection,
      ...operations,
      ...tabs,
      ...columns,
      sortedItemsLength: sortedItems.length,
      isTouchDevice,
      playSound,
      copySucceeded: copySuccessId === 'batch',
      onOpenGallery: gallery.openGallery,
      searchShortcutLabel: shortcuts.searchPasteBoard?.label,
    },
    listProps: {
      ...columns,
      visibleItems,
      renderItem,
      listScrollRef: listRef,
      onScroll: view.showMore,
      searchQuery: view.searchQuery,
      filterMode: view.filterMode,
      showAll: view.showAll,
    },
    commandBarProps: {
      ...useTabStrip(board, tabs, archive),
      ...drag,
      ...tabs,
      isTabsExpanded,
      setIsTabsExpanded,
      isTouchDevice,
      input,
      setInput,
      draftInputRef,
      // The event is optional, so that the function can be called without a form. If there is one,
      // its default action is stopped first, even for a blank text that adds nothing.
      addItem(event?: SyntheticEvent) {
        event?.preventDefault();
        // A text that could not be stored stays in the field.
        if (!input.trim() || !capture.addItemFromText(input, true)) return;
        setInput('');
        if (field.current) awaitNextEntry(field.current);
      },
      addItemFromText: capture.addItemFromText,
      onAddImage: capture.processImageFile,
    },
  };
}

/** The board's state, in the groups that its hooks return, and what its bars and lists get of it. */
export type BoardState = ReturnType<typeof useBoard>;

/**
 * One object for all renders. A literal as the default value would be a new object each time, and
 * hooks that compare it would see a change.
 */
const NO_SHORTCUTS: BoardShortcuts = {};
