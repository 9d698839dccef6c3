/*
 * Shows the board's layout settings in a popover beside the menu's button. The panel keeps no
 * state: it displays the values it is given, and each control calls a setter at once, so there is
 * nothing to confirm or to lose on closing. The large view gets more than the card does: a shuffle
 * tile, the limits below the slider, and longer names for the kinds.
 */
import {
  FileTextIcon,
  ImageIcon,
  LayersIcon,
  ListChecksIcon,
  MusicIcon,
  ShuffleIcon,
  VideoIcon,
} from 'lucide-react';
import { useTranslation } from 'react-i18next';
import { ModuleHeaderButton } from '../../../ui/ModuleHeaderButton';
import { Popover } from '../../../ui/Popover';
import { Switch } from '../../../ui/Switch';
import type { BoardState } from '../../useBoard';

/**
 * Extends the board's header props with what depends on the view, so the panel itself never
 * chooses between the card's and the large view's settings.
 */
type BoardLayoutPanelProps = BoardState['headerProps'] & {
  /**
   * The menu's button, from which the popover opens. In the large view its parent element is the
   * owner instead, which takes in the whole wrapper around the button.
   */
  trigger: HTMLElement;
  onClose: () => void;
  /**
   * Already chosen for the view by the header, and the number that both the slider and its label
   * show.
   */
  columnCount: number;
  setColumnCount: (count: number) => void;
  /**
   * Draws a new random order. Used by the large view's tile once the random order is on.
   */
  shuffle: () => void;
  isLarge: boolean;
};

/** The panel for the number of columns, the order and the kinds of the shown cards. */
export function BoardLayoutPanel({
  trigger,
  onClose,
  columnCount,
  setColumnCount,
  maxAllowedColumns,
  isRandomSort,
  setIsRandomSort,
  shuffle,
  filterMode,
  setFilterMode,
  isLarge,
}: BoardLayoutPanelProps) {
  const { t } = useTranslation();
  // With one allowed column the slider would run from 1 to 1, so the whole section is left out.
  const hasColumns = maxAllowedColumns > 1;
  // Used twice, as the visible caption and as the slider's accessible name, so that the two cannot
  // drift apart. The same goes for the kinds below.
  const columns = t('pasteBoard.filters.layoutColumns');
  const kinds = t('pasteBoard.filters.contentType');

  // React passes events on along the component tree, so clicks and the Tab key are stopped here
  // before the board's own handlers see them. The shuffle tile has two steps: the first press
  // turns the random order on, later ones reshuffle. Turning it off is left to the switch. The
  // slider reports valueAsNumber because an input's plain value is a string.
  return (
    <Popover
      label={t('pasteBoard.filters.layoutSettings')}
      trigger={trigger}
      // A press in the menu beside the large view's panel leaves the panel open.
      owner={isLarge ? trigger.parentElement : trigger}
      onClose={onClose}
      sharesEscape
      onClick={(event) => event.stopPropagation()}
      onKeyDown={(event) => {
        // Elsewhere on the board, the Tab key selects the next tab.
        if (event.key === 'Tab') event.stopPropagation();
      }}
      className={`p-4! ${isLarge ? 'w-80' : 'w-64 coarse:w-80'}`}
    >
      <h3 className="mb-2 font-semibold text-body">{t('pasteBoard.filters.layoutSettings')}</h3>
      {hasColumns && (
        <div className="mb-2 border-line border-b pb-3">
          <p className="flex justify-between gap-2">
            {columns}
            <output className="text-muted tabular-nums">
              {t('common.columnsWithCount', { count: columnCount })}
            </output>
          </p>
          <input
            type="range"
            min={1}
            max={maxAllowedColumns}
            step={1}
            value={columnCount}
            aria-label={columns}
            onChange={({ target }) => setColumnCount(target.valueAsNumber)}
            className="mt-2 h-6 w-full accent-accent coarse:h-11"
          />
          {isLarge && (
            <p
              aria-hidden="true"
              className="flex justify-between text-hint text-muted tabular-nums"
            >
              <span>1</span>
              <span>{maxAllowedColumns}</span>
            </p>
          )}
        </div>
      )}
      <div className="flex items-center gap-2">
        {isLarge && (
          <ModuleHeaderButton
            active={isRandomSort}
            title={t(
              `pasteBoard.actions.${isRandomSort ? 'clickToRefreshSort' : 'enableRandomSort'}`,
            )}
            className={isRandomSort ? '' : 'bg-sunken'}
            onClick={() => (isRandomSort ? shuffle() : setIsRandomSort(true))}
          >
            <ShuffleIcon />
          </ModuleHeaderButton>
        )}
        <div className="min-w-0 flex-1">
          <Switch checked={isRandomSort} onChange={setIsRandomSort}>
            {t('pasteBoard.actions.randomSort')}
          </Switch>
        </div>
      </div>
      <p className="mt-2 mb-1.5">{kinds}</p>
      {/* biome-ignore lint/a11y/useSemanticElements: a field set would bring the look of a form. */}
      <div role="group" aria-label={kinds} className="flex rounded-control bg-sunken p-0.5">
        {KINDS.map(({ mode, Icon, label, largeLabel }) => (
          <ModuleHeaderButton
            key={mode}
            title={t(isLarge ? largeLabel : label)}
            aria-pressed={filterMode === mode}
            active={filterMode === mode}
            className={`min-w-0 flex-1 px-0! ${filterMode === mode ? 'bg-raised! shadow-card' : ''}`}
            onClick={() => setFilterMode(mode)}
          >
            <Icon />
          </ModuleHeaderButton>
        ))}
      </div>
    </Popover>
  );
}

/**
 * One button per entry, in this order, with the mode as its key and as the value given to
 * setFilterMode. The card uses label and the large view largeLabel: for 'text' these read "Text"
 * and "Just Text" in English. A checklist has the same name in both. `as const` keeps the modes
 * and text keys as literal types. Standing below the component is fine, since the list is read at
 * rendering, after the module has run.
 */
const KINDS = [
  {
    mode: 'all',
    Icon: LayersIcon,
    label: 'pasteBoard.tabs.all',
    largeLabel: 'pasteBoard.filters.showAll',
  },
  {
    mode: 'text',
    Icon: FileTextIcon,
    label: 'pasteBoard.filters.text',
    largeLabel: 'pasteBoard.filters.textOnly',
  },
  {
    mode: 'image',
    Icon: ImageIcon,
    label: 'pasteBoard.filters.image',
    largeLabel: 'pasteBoard.filters.imageOnly',
  },
  {
    mode: 'video',
    Icon: VideoIcon,
    label: 'pasteBoard.filters.video',
    largeLabel: 'pasteBoard.filters.videoOnly',
  },
  {
    mode: 'music',
    Icon: MusicIcon,
    label: 'pasteBoard.filters.music',
    largeLabel: 'pasteBoard.filters.musicOnly',
  },
  {
    mode: 'checklist',
    Icon: ListChecksIcon,
    label: 'pasteBoard.filters.checklist',
    largeLabel: 'pasteBoard.filters.checklist',
  },
] as const;
