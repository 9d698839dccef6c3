/*
 * Connects the choice of a source, the stored card for that source, and the archive. The chosen
 * menu or block yields a key and a list of actions, and `useBingoCard` returns the card stored
 * under that key or deals one. Clicks on tiles and saving both go through `change`, which edits
 * the latest stored card rather than the one on screen. If there is no card, the body shows either
 * what is missing or that a card is being prepared.
 */
import { ArrowLeftIcon, Grid2x2Icon } from 'lucide-react';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { resolveEnergyItemColor } from '../../../records/energy/energyColors';
import type { EnergyItem, EnergyMenu } from '../../../records/energy/energyMenu';
import { getBlockTitle, getMenuTitle } from '../../../records/energy/energyTitles';
import type { Task } from '../../../records/task/task';
import { Button } from '../../../ui/Button';
import { CardHeader } from '../../../ui/CardHeader';
import { EmptyState } from '../../../ui/EmptyState';
import { ModuleHeaderButton } from '../../../ui/ModuleHeaderButton';
import { ModuleTitleToggle } from '../../../ui/ModuleTitleToggle';
import type { ModuleProps } from '../../../ui/moduleProps';
import { ScrollArea } from '../../../ui/ScrollArea';
import { BingoGrid } from './BingoGrid';
import {
  BINGO_SIZE,
  bingoCellsToArchivedTasks,
  getCompletedBingoLines,
  getDistinctItems,
  toggleTile,
} from './bingoCard';
import { NewCardButton } from './NewCardButton';
import { SaveTiles } from './SaveTiles';
import { SourceRow } from './SourceRow';
import { useBingoCard } from './useBingoCard';

type EnergyBingoProps = Pick<
  ModuleProps,
  'playSound' | 'isMaximized' | 'toggleMaximize' | 'titleControl'
> & {
  /** Uses the smaller texts even if there is room for larger ones. */
  compact?: boolean;
  menus: readonly EnergyMenu[];
  /** The menu that is shown, and its index in the list. */
  menu: EnergyMenu;
  /**
   * The options of the menu row use the index in `menus` as their id, so this marks the chosen
   * one.
   */
  selectedIndex: number;
  onSelectMenu: (index: number) => void;
  getTitle: (item: EnergyItem) => string;
  /** The title under which one of the card's copies is archived. */
  getSavedTitle: (item: EnergyItem, menu: EnergyMenu) => string;
  onBack: () => void;
  onEdit: () => void;
  onArchiveCompleted: (records: readonly Task[]) => boolean;
};

/** A card with nine actions of a menu. Three completed ones in a row are a bingo. */
export function EnergyBingo({
  compact = false,
  menus,
  menu,
  selectedIndex,
  onSelectMenu,
  getTitle,
  getSavedTitle,
  onBack,
  onEdit,
  onArchiveCompleted,
  playSound,
  isMaximized,
  toggleMaximize,
  titleControl,
}: EnergyBingoProps) {
  const { t } = useTranslation();
  // Null stands for all actions of the menu.
  const [chosen, choose] = useState<string | null>(null);

  const only = (blockId: string) => ({
    items: menu.items.filter(({ category }) => category === blockId),
  });
  // Counts by distinct title, as dealing does, so the two agree on what is enough. Seven different
  // titles give 2, and twelve give 0.
  const countMissing = ({ items }: Pick<EnergyMenu, 'items'>) =>
    Math.max(0, BINGO_SIZE - getDistinctItems(items, getTitle).length);
  // A block is offered if it can fill a card by itself.
  const blocks = menu.categories.filter(({ id }) => !countMissing(only(id)));
  // If the chosen block drops below nine actions or is removed, nothing is found here and the
  // whole menu becomes the source.
  const block = blocks.find(({ id }) => id === chosen);
  const source = block ? only(block.id) : menu;
  // This can be above zero while a card is shown, because a card holds copies and outlives removed
  // actions. Dealing is then disabled, and a note appears below the grid.
  const missing = countMissing(source);

  // Each block has its own card beside that of the whole menu, so switching the source loses no
  // progress. It is also the React key of the new card button, which closes an open question when
  // the source changes.
  const key = block ? `${menu.id}:category:${block.id}` : menu.id;
  const { card, change, deal } = useBingoCard(key, source, getTitle);

  // The sound is chosen by trying the toggle on the shown card first. With 0 and 1 lit, tile 2
  // raises the lines from 0 to 1 and plays `recharge`. Switching it off again plays `click`.
  const toggle = (tile: number) => {
    if (!card) return;
    const now = new Date().toISOString();
    const countLines = ({ completed }: typeof card) => getCompletedBingoLines(completed).length;
    playSound(countLines(toggleTile(card, tile, now)) > countLines(card) ? 'recharge' : 'click');
    change((latest) => toggleTile(latest, tile, now));
  };
  // The ids of the archived tasks are built from `cardId`, so nothing is saved while a stored card
  // still has an empty one.
  const save = () => {
    // If the archive could not be stored, the tiles stay unsaved and can be saved again.
    if (!card?.cardId) return;
    if (!onArchiveCompleted(bingoCellsToArchivedTasks(card, menu, getSavedTitle))) return;
    // Adds the tiles of the card that was archived, not those of `latest`, so a tile lit in the
    // meantime still counts as unsaved. Saved [8] with completed [8, 0] becomes [8, 0], as the set
    // drops the repeat.
    change(({ saved, ...latest }) => ({
      ...latest,
      saved: [...new Set([...saved, ...card.completed])],
    }));
    playSound('save');
  };

  const insufficient = t('energyBingo.insufficient', { count: missing });
  return (
    <>
      <CardHeader
        quiet={false}
        title={
          <>
            <ModuleHeaderButton compact title={t('energyBingo.menu')} onClick={onBack}>
              <ArrowLeftIcon aria-hidden />
            </ModuleHeaderButton>
            <ModuleTitleToggle
              icon={Grid2x2Icon}
              expanded={isMaximized}
              onToggle={toggleMaximize}
              control={titleControl}
            >
              Bingo
            </ModuleTitleToggle>
          </>
        }
      >
        {card && (
          <>
            <NewCardButton
              key={key}
              hasProgress={card.completed.length > 0}
              disabled={missing > 0}
              onDeal={deal}
            />
            <SaveTiles card={card} onSave={save} />
          </>
        )}
      </CardHeader>
      {menus.length > 1 && (
        <SourceRow
          label={t('energyBingo.source')}
          options={menus.map((one, id) => ({ id, title: getMenuTitle(one, id, t) }))}
          chosen={selectedIndex}
          onChoose={(id) => {
            // The chosen block belongs to the menu that is being left.
            choose(null);
            onSelectMenu(id);
          }}
        />
      )}
      {blocks.length > 0 && (
        <SourceRow
          label={t('energyBingo.categorySource')}
          options={[
            { id: null, title: t('energyBingo.allActions') },
            ...blocks.map((one) => ({ id: one.id, title: getBlockTitle(menu, one, t) })),
          ]}
          chosen={block?.id ?? null}
          onChoose={choose}
        />
      )}
      <ScrollArea className="flex min-h-0 grow flex-col">
        {card ? (
          <>
            <BingoGrid
              card={card}
              compact={compact}
              getTitle={(item) => getSavedTitle(item, menu)}
              getColor={(item) =>
                resolveEnergyItemColor(
                  item,
                  menu.categories.find(({ id }) => id === item.category),
                )
              }
              onToggle={toggle}
            />
            {missing > 0 && <p className="mt-3 text-muted text-note">{insufficient}</p>}
          </>
        ) : missing ? (
          <EmptyState title={insufficient}>
            <Button onClick={onEdit}>{t('energyBingo.edit')}</Button>
          </EmptyState>
        ) : (
          <p role="status" className="m-auto text-muted">
            {t('energyBingo.preparing')}
          </p>
        )}
      </ScrollArea>
    </>
  );
}
