/*
 * Draws the bar of the docked board and of the large view: a row of tabs with the composer below.
 * The two exported components only add their own texts, classes and way of choosing a tab to the
 * shared `CommandBar`. In the archive, this one swaps the user's tabs for the archive's filter and
 * tells the composer's overlay. Tabs, draft and expansion come from the board's state through the
 * props, and changes go back through its callbacks.
 */
import { ArchiveIcon, ChevronDownIcon, PlusIcon } from 'lucide-react';
import { useTranslation } from 'react-i18next';
import { ALL_TAB_ID } from '../../../records/card/boardTabs';
import type { PlaySound } from '../../../services/useSound';
import { useAnimatedHeight } from '../../../ui/useAnimatedHeight';
import type { BoardState } from '../../useBoard';
import { ArchivedPartitionFilter } from './ArchivedPartitionFilter';
import { ArchivedComposerOverlay, BoardComposer } from './BoardComposer';
import { BoardTabButton, ManageTabButton, stripItemClass } from './BoardTabButton';
import { NewTabField } from './NewTabField';
import { TabStripScroller } from './TabStripScroller';

type BoardCommandBarProps = BoardState['commandBarProps'] & {
  playSound: PlaySound;
  /**
   * Can only switch dragging off: on a touch device it is off even when this is true.
   */
  isDragEnabled?: boolean;
};

/** The board's bar: its tabs, and below them the composer for new cards. */
export function BoardCommandBar({
  playSound,
  isDragEnabled = true,
  ...props
}: BoardCommandBarProps) {
  // Choosing a tab here also plays a click; the large view's bar passes `setActiveTab` on as it is
  // and stays silent.
  const { t } = useTranslation();
  return (
    <CommandBar
      {...props}
      chooseTab={(name) => {
        props.setActiveTab(name);
        playSound('click');
      }}
      isDragEnabled={isDragEnabled && !props.isTouchDevice}
      expandTitle={t(`pasteBoard.tabs.${props.isTabsExpanded ? 'collapse' : 'expandAll'}`)}
      newTabClass="analytics-new-tab-input"
    />
  );
}

/**
 * Has no switch for dragging, so only a touch device turns it off.
 */
export function FullscreenCommandBar(props: BoardState['commandBarProps']) {
  const { t } = useTranslation();
  return (
    <CommandBar
      {...props}
      chooseTab={props.setActiveTab}
      isDragEnabled={!props.isTouchDevice}
      expandTitle={t(`common.${props.isTabsExpanded ? 'collapse' : 'expandMore'}`)}
      composerClass="analytics-note-input"
    />
  );
}

type CommandBarProps = BoardState['commandBarProps'] & {
  /**
   * Gets the tab's name or, for the first tab, its translated label and not `ALL_TAB_ID`. The
   * receiver has to tell the label apart.
   */
  chooseTab: (name: string) => void;
  isDragEnabled: boolean;
  /**
   * Serves as both the tooltip and the accessible name of the button that has only an icon.
   */
  expandTitle: string;
  newTabClass?: string;
  composerClass?: string;
};

function CommandBar({
  chooseTab,
  isDragEnabled,
  expandTitle,
  newTabClass = '',
  composerClass = '',
  ...props
}: CommandBarProps) {
  // `tabs` begins with the label of the tab for all cards; the user's tabs follow from place 1.
  // Code that counts or searches the list has to allow for that first entry.
  const { isArchiveView, tabs, activeTab, isTabsExpanded } = props;
  const { t } = useTranslation();
  const row = useAnimatedHeight(isTabsExpanded);
  // The archive's button stays while the archive is open, even with no archived tabs, so that the
  // way back is not lost. The search for the active tab starts at place 1, so on touch devices
  // only the user's own tabs get a manage button. The toggle needs more than five entries: with
  // four user tabs there are 5 and no toggle, with five there are 6.
  return (
    <div
      data-board-bar=""
      className="transition-[opacity,translate] duration-500 ease-enter starting:translate-y-2 starting:opacity-0 motion-reduce:transition-none"
    >
      <div ref={row} className="mb-2 flex items-start *:not-first:mt-0.5">
        <TabStripScroller
          expanded={isTabsExpanded || isArchiveView}
          activeKey={activeTab}
          className="flex-1"
        >
          {(props.archivedTabs.length > 0 || isArchiveView) && (
            <ArchiveEntryButton onOpen={props.onOpenArchive} active={isArchiveView} />
          )}
          {isArchiveView ? (
            <ArchivedPartitionFilter {...props.archiveNavigationProps} />
          ) : (
            <Tabs
              {...props}
              chooseTab={chooseTab}
              isDragEnabled={isDragEnabled}
              newTabClass={newTabClass}
            />
          )}
        </TabStripScroller>
        {props.isTouchDevice && tabs.includes(activeTab, 1) && (
          <ManageTabButton
            label={t('pasteBoard.tabs.manageTab', { name: activeTab })}
            onClick={(event) => props.handleTabContextMenu(event, activeTab)}
          />
        )}
        {!isArchiveView && tabs.length > 5 && (
          <button
            type="button"
            title={expandTitle}
            aria-label={expandTitle}
            aria-expanded={isTabsExpanded}
            onClick={() => props.setIsTabsExpanded(!isTabsExpanded)}
            className={`aspect-square text-muted hover:bg-sunken hover:text-ink ${stripItemClass}`}
          >
            <ChevronDownIcon
              className={`size-4 transition-[rotate] duration-200 motion-reduce:transition-none ${isTabsExpanded ? 'rotate-180' : ''}`}
            />
          </button>
        )}
      </div>
      <ArchivedComposerOverlay archived={isArchiveView}>
        <BoardComposer {...props} className={composerClass} />
      </ArchivedComposerOverlay>
    </div>
  );
}

/**
 * One button for both directions: `aria-pressed` tells whether the archive is open, and the
 * callback decides where a click leads.
 */
function ArchiveEntryButton({ onOpen, active }: { onOpen: () => void; active: boolean }) {
  const { t } = useTranslation();
  return (
    <button
      type="button"
      data-board-archive-entry=""
      aria-pressed={active}
      onClick={onOpen}
      className={`px-3 ${stripItemClass} ${active ? 'bg-accent-soft text-accent-ink' : 'text-muted hover:text-ink'}`}
    >
      <ArchiveIcon className="size-4" />
      {t('pasteBoard.tabs.archived')}
    </button>
  );
}

type TabsProps = Omit<CommandBarProps, 'expandTitle'> & { newTabClass: string };

function Tabs({ chooseTab, isDragEnabled, newTabClass, ...props }: TabsProps) {
  const { t } = useTranslation();
  const { tabs, activeTab, tabCounts, isTabsExpanded, isCreatingTab } = props;
  // An empty `tabs` leaves the label undefined, and then no first tab is drawn. The other names
  // serve as React keys, so they have to be unique.
  const [allLabel, ...userTabs] = tabs;
  // Takes the key of `tabCounts`: `ALL_TAB_ID` for the first tab, the name for the others. A
  // missing count is 0 and stays hidden. A tab with 2 cards shows the 2 when it is active or the
  // strip is expanded, and otherwise just its name.
  const readCount = (id: string) => {
    const count = tabCounts[id] ?? 0;
    const active = activeTab === id;
    return { active, count, showCount: count > 0 && (active || isTabsExpanded) };
  };
  // The button and the field for a new tab stand between the tabs, and a tablist should hold
  // nothing but tabs, so there are two lists. Their class `contents` gives them no box, which lets
  // the tabs line up with the button in one strip. Without dragging, the pointer handlers are left
  // undefined, while click, double click and context menu keep working.
  return (
    <>
      {allLabel !== undefined && (
        <div role="tablist" className="contents">
          <BoardTabButton
            label={allLabel}
            {...readCount(ALL_TAB_ID)}
            onClick={() => chooseTab(allLabel)}
          />
        </div>
      )}
      <button
        type="button"
        title={t('pasteBoard.tabs.addTab')}
        aria-label={t('pasteBoard.tabs.addTab')}
        onClick={props.handleAddTab}
        className={`aspect-square ${stripItemClass} ${isCreatingTab ? 'bg-accent-soft text-accent-ink' : 'text-muted hover:bg-sunken hover:text-ink'}`}
      >
        <PlusIcon className="size-4" />
      </button>
      {isCreatingTab && <NewTabField {...props} className={newTabClass} />}
      {userTabs.length > 0 && (
        <div role="tablist" className="contents">
          {userTabs.map((name) => (
            <BoardTabButton
              key={name}
              label={name}
              {...readCount(name)}
              dragging={props.draggedTab === name}
              onPointerDown={
                isDragEnabled ? (event) => props.handleTabPointerDown(event, name) : undefined
              }
              onPointerEnter={
                isDragEnabled ? (event) => props.handleTabPointerEnter(event, name) : undefined
              }
              onClick={() => chooseTab(name)}
              onDoubleClick={() => props.handleRenameTab(name)}
              onContextMenu={(event) => props.handleTabContextMenu(event, name)}
            />
          ))}
        </div>
      )}
    </>
  );
}
