/*
 * Builds the board's two headers, one for the card and one for the large view, from the same
 * search field and the same tools. Each header picks the column count and its setter for its view,
 * and says where the open state of menu and panel is kept. The shared tools read these through
 * neutral names, so they need not know which header they are in. In select mode the selection
 * toolbar takes their place. The menu passes its button's element on to the layout panel, which
 * opens from it.
 */
import { LayoutDashboardIcon, RefreshCwIcon, SquareDashedMousePointerIcon } from 'lucide-react';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ModuleHeaderButton, moduleToolClass } from '../../../ui/ModuleHeaderButton';
import { ModuleTitleToggle, type TitleControl } from '../../../ui/ModuleTitleToggle';
import { SearchField } from '../../../ui/SearchField';
import type { BoardState } from '../../useBoard';
import { BoardLayoutPanel } from './BoardLayoutPanel';
import { BoardMoreMenu } from './BoardMoreMenu';
import { SelectionToolbar } from './SelectionToolbar';

/**
 * The open states of menu and panel come from the caller, so they outlive the tools, which are
 * unmounted in select mode and on an empty board.
 */
type BoardHeaderProps = BoardState['headerProps'] & {
  titleControl?: TitleControl | null;
  /**
   * Receives the wanted state, not the current one. Without it, the title gets no toggle handler.
   */
  onToggleFullscreen?: (isFullscreen: boolean) => void;
  isFullscreen: boolean;
  /** The number of all cards, not only of those in the current view. */
  itemsLength: number;
  showHeaderMoreMenu: boolean;
  setShowHeaderMoreMenu: (isOpen: boolean) => void;
  isViewOptionsOpen: boolean;
  setIsViewOptionsOpen: (isOpen: boolean) => void;
};

/** The title, the search and the tools of the board, outside the large view. */
export function BoardHeader(props: BoardHeaderProps) {
  // The whole props object is also spread into the search and the tools, so a new header prop
  // reaches them without being named here.
  const { titleControl, onToggleFullscreen, isFullscreen, itemsLength, isSelectMode } = props;
  const { showHeaderMoreMenu, setShowHeaderMoreMenu, isViewOptionsOpen, setIsViewOptionsOpen } =
    props;
  // Counts the cards of the whole board, so a filter or a search without a match does not remove
  // the very tools that would undo it.
  const hasItems = itemsLength > 0;
  // A query counts even after the field has lost the focus. Either condition keeps the `quiet`
  // class off the search and the tools.
  const isSearching = Boolean(props.searchQuery) || props.isSearchFocused;

  // The tools disappear with the last card. When they return, their menu is closed.
  useEffect(() => {
    // The flag lives in the caller and would otherwise still be true when a card comes back,
    // opening the menu unasked.
    if (!hasItems) setShowHeaderMoreMenu(false);
  }, [hasItems, setShowHeaderMoreMenu]);

  // In the card, the chosen column count is capped for display: a choice of 4 with 2 allowed is
  // shown as 2. The choice itself stays, and applies again when there is more room. While the
  // large view is open, count and setter are the large view's own.
  return (
    <header className="mb-3 flex min-h-8 items-center gap-2">
      {/* In a small widget the title gives way to the tools for selected cards. */}
      <h2 className={`flex font-semibold text-body ${isSelectMode ? 'min-w-0' : 'shrink-0'}`}>
        <ModuleTitleToggle
          icon={LayoutDashboardIcon}
          control={titleControl}
          expanded={isFullscreen}
          onToggle={onToggleFullscreen && (() => onToggleFullscreen(!isFullscreen))}
        >
          Board
        </ModuleTitleToggle>
      </h2>
      {hasItems && !isSelectMode && (
        <div className={`min-w-0 max-w-48 flex-1 ${isSearching ? '' : 'quiet'}`}>
          <BoardSearch id="small-search-input" {...props} />
        </div>
      )}
      {hasItems && (
        <div
          className={`-me-2 ms-auto flex shrink-0 gap-0.5 ${isSearching || isSelectMode || props.isRandomSort ? '' : 'quiet'}`}
        >
          <BoardTools
            {...props}
            columnCount={
              isFullscreen
                ? props.fullscreenColumnCount
                : Math.min(props.mainColumnCount, props.maxAllowedColumns)
            }
            setColumnCount={
              isFullscreen ? props.setFullscreenColumnCount : props.setMainColumnCount
            }
            isMenuOpen={showHeaderMoreMenu}
            openMenu={setShowHeaderMoreMenu}
            isPanelOpen={isViewOptionsOpen}
            openPanel={setIsViewOptionsOpen}
          />
        </div>
      )}
    </header>
  );
}

/**
 * The panel's open state is a separate pair here, so opening the panel in one view does not open
 * it in the other.
 */
export type LargeHeaderProps = BoardState['headerProps'] & {
  isFullscreenViewOptionsOpen: boolean;
  setIsFullscreenViewOptionsOpen: (isOpen: boolean) => void;
};

/** The title, the search and the tools of the large view, which shows all of them at once. */
export function FullscreenBoardToolbar({
  onExit,
  ...props
}: LargeHeaderProps & { onExit: () => void }) {
  // Kept locally, so the large view's menu starts closed each time this toolbar is mounted and
  // never shares its state with the card's.
  const [isMenuOpen, openMenu] = useState(false);
  return (
    <header className="flex flex-wrap items-center gap-x-4 gap-y-2 px-4 py-3 md:px-8 md:py-4">
      <h2 className="flex shrink-0 font-semibold text-body">
        <ModuleTitleToggle icon={LayoutDashboardIcon} expanded onToggle={onExit}>
          Board
        </ModuleTitleToggle>
      </h2>
      <div className={`min-w-0 max-w-64 flex-1 ${props.isSelectMode ? 'max-md:hidden' : ''}`}>
        <BoardSearch
          id="fullscreen-search-input"
          {...props}
          className="h-9 not-has-focus:not-has-[input:not(:placeholder-shown)]:w-8"
        />
      </div>
      <div className="-me-2 ms-auto flex gap-0.5">
        <BoardTools
          isLarge
          {...props}
          columnCount={Math.min(props.fullscreenColumnCount, props.maxAllowedColumns)}
          setColumnCount={props.setFullscreenColumnCount}
          isMenuOpen={isMenuOpen}
          openMenu={openMenu}
          isPanelOpen={props.isFullscreenViewOptionsOpen}
          openPanel={props.setIsFullscreenViewOptionsOpen}
        />
      </div>
    </header>
  );
}

type BoardSearchProps = BoardState['headerProps'] & { id: string; className?: string };

/**
 * Connects the search field to the board's query and reports its focus, which the card's header
 * needs for isSearching. The id differs per header, since both may be on the page together.
 */
function BoardSearch({
  id,
  searchQuery,
  setSearchQuery,
  setIsSearchFocused,
  isTouchDevice,
  searchShortcutLabel = 'Cmd+F',
  className,
}: BoardSearchProps) {
  // On a touch device the placeholder leaves out the shortcut. Otherwise it joins the shortcut and
  // the word for search, such as "Cmd + F Search".
  const { t } = useTranslation();
  return (
    <SearchField
      isFolded
      id={id}
      value={searchQuery}
      onChange={setSearchQuery}
      placeholder={
        isTouchDevice
          ? t('pasteBoard.searchPlaceholderShort')
          : `${searchShortcutLabel} ${t('common.search')}`
      }
      onFocus={() => setIsSearchFocused(true)}
      onBlur={() => setIsSearchFocused(false)}
      className={className}
    />
  );
}

/**
 * What differs between the headers arrives under one name each: columnCount stands for either
 * view's count, isPanelOpen for either view's panel.
 */
type BoardToolsProps = BoardState['headerProps'] & {
  isLarge?: boolean;
  columnCount: number;
  setColumnCount: (count: number) => void;
  isMenuOpen: boolean;
  openMenu: (isOpen: boolean) => void;
  isPanelOpen: boolean;
  openPanel: (isOpen: boolean) => void;
};

/**
 * Shows either the selection toolbar or the usual tools, never both.
 */
function BoardTools({ isLarge = false, ...props }: BoardToolsProps) {
  const { t } = useTranslation();
  // Leaving early also unmounts the menu and the panel, but does not reset their open flags, which
  // belong to the caller. The hook above has to stay before this return.
  if (props.isSelectMode) return <SelectionToolbar {...props} expanded={isLarge} />;

  // Draws another seed for the random order. It does not turn that order on, so it is offered
  // where isRandomSort already holds. The button below and the panel share it.
  const shuffle = () => {
    props.setRandomSeed(Math.random());
    props.playSound('click');
  };
  const selectButton = (
    <ModuleHeaderButton
      key="select"
      title={t('pasteBoard.actions.selectMode')}
      className={moduleToolClass}
      onClick={() => props.setIsSelectMode(true)}
    >
      <SquareDashedMousePointerIcon />
    </ModuleHeaderButton>
  );
  // False without the random order, which React renders as nothing.
  const shuffleButton = props.isRandomSort && (
    <ModuleHeaderButton
      key="shuffle"
      active
      title={t('pasteBoard.actions.resetRandom')}
      className={`group ${moduleToolClass}`}
      onClick={shuffle}
    >
      <RefreshCwIcon className="transition-[rotate] group-active:rotate-180 motion-reduce:transition-none" />
    </ModuleHeaderButton>
  );
  // The two buttons swap places between the views. They sit in an array, hence their keys. The
  // menu hands its button's element to the function inside, and the Layout entry toggles the panel
  // rather than just opening it.
  return (
    <>
      {isLarge ? [selectButton, shuffleButton] : [shuffleButton, selectButton]}
      <BoardMoreMenu
        open={props.isMenuOpen}
        setOpen={props.openMenu}
        onLayout={() => props.openPanel(!props.isPanelOpen)}
        onOpenGallery={props.onOpenGallery}
        clearAll={props.clearAll}
      >
        {(trigger) =>
          props.isPanelOpen && (
            <BoardLayoutPanel
              {...props}
              isLarge={isLarge}
              trigger={trigger}
              onClose={() => props.openPanel(false)}
              shuffle={shuffle}
            />
          )
        }
      </BoardMoreMenu>
    </>
  );
}
