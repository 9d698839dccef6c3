import { ArrowLeftIcon, Grid2x2Icon } from 'lucide-react';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { resolveEnergyItemColor } from '../../../records/energy/energyColors';
import type { EnergyItem } from '../../../records/energy/energyMenu';
import {
  getBlockTitle,
  getEnergyItemTitle,
  getMenuTitle,
} from '../../../records/energy/energyTitles';
import type { Task } from '../../../records/task/task';
import { Button } from '../../../ui/Button';
import { CardHeader } from '../../../ui/CardHeader';
import { EmptyState } from '../../../ui/EmptyState';
import { ModuleHeaderButton } from '../../../ui/ModuleHeaderButton';
import { ModuleTitleToggle } from '../../../ui/ModuleTitleToggle';
import type { ModuleProps } from '../../../ui/moduleProps';
import { ScrollArea } from '../../../ui/ScrollArea';
import type { useEnergyMenu } from '../useEnergyMenu';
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
> &
  Pick<ReturnType<typeof useEnergyMenu>, 'menus' | 'index' | 'menu' | 'selectMenu'> & {
    onBack: () => void;
    onEdit: () => void;
    onArchiveCompleted: (records: readonly Task[]) => boolean;
  };

/** Nine actions of a menu as a card: three in a row are a bingo. */
export function EnergyBingo({
  menus,
  index,
  menu,
  selectMenu,
  onBack,
  onEdit,
  onArchiveCompleted,
  playSound,
  isMaximized,
  toggleMaximize,
  titleControl,
}: EnergyBingoProps) {
  const { t } = useTranslation();
  const [chosen, choose] = useState<string | null>(null);

  const getTitle = (item: EnergyItem) => getEnergyItemTitle(item, t);
  const listActions = (blockId?: string) =>
    getDistinctItems(
      menu.items.filter(({ category }) => !blockId || category === blockId),
      getTitle,
    );
  const blocks = menu.categories.filter(({ id }) => listActions(id).length >= BINGO_SIZE);
  const block = blocks.find(({ id }) => id === chosen);
  const actions = listActions(block?.id);
  const missing = Math.max(0, BINGO_SIZE - actions.length);

  const key = block ? `${menu.id}:category:${block.id}` : menu.id;
  const { card, change, deal } = useBingoCard(key, actions);

  const toggle = (tile: number) => {
    if (!card) return;
    const now = new Date().toISOString();
    const countLines = ({ completed }: typeof card) => getCompletedBingoLines(completed).length;
    playSound(countLines(toggleTile(card, tile, now)) > countLines(card) ? 'recharge' : 'click');
    change((latest) => toggleTile(latest, tile, now));
  };
  const save = () => {
    // Tiles that could not be stored stay unsaved, so that they can be saved again.
    if (!card?.cardId || !onArchiveCompleted(bingoCellsToArchivedTasks(card, getTitle))) return;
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
          chosen={index}
          onChoose={(id) => {
            choose(null);
            selectMenu(id);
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
              getTitle={getTitle}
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
