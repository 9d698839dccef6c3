import { useTranslation } from 'react-i18next';
import { useFlashId } from '../../../hooks/useFlashId';
import { resolveEnergyItemColor } from '../../../records/energy/energyColors';
import type { EnergyMenu } from '../../../records/energy/energyMenu';
import { getBlockTitle, getEnergyItemTitle } from '../../../records/energy/energyTitles';
import { ActionChip } from './ActionChip';
import { BlockPaper } from './BlockPaper';

type MenuBlocksProps = {
  menu: EnergyMenu;
  /** Answers false when the action could not be noted. */
  onAct: (title: string, isDone: boolean) => boolean;
};

/** The menu to choose from: a press plans an action, a long one notes it as done. */
export function MenuBlocks({ menu, onAct }: MenuBlocksProps) {
  const { t } = useTranslation();
  const [noted, flash] = useFlashId<{ id: number; title: string }>();

  return (
    <>
      {menu.categories.map((block) => {
        const items = menu.items.filter(({ category }) => category === block.id);
        if (!items.length && menu.type === 'custom') return null;
        return (
          <BlockPaper key={block.id} block={block} heading={getBlockTitle(menu, block, t)}>
            {!items.length && <li className="text-muted text-note">{t('neuroMenu.emptyState')}</li>}
            {items.map((item) => {
              const { id } = item;
              const title = getEnergyItemTitle(item, t);
              const color = resolveEnergyItemColor(item, block);
              const act = (isDone: boolean) => onAct(title, isDone) && flash({ id, title });
              return (
                <li key={id} className="min-w-0 max-w-full">
                  <ActionChip
                    icon={noted?.id === id ? 'CheckCircle2' : item.icon}
                    title={title}
                    color={color}
                    outline={block.itemColor || color}
                    onPress={() => act(false)}
                    onHold={() => act(true)}
                  />
                </li>
              );
            })}
          </BlockPaper>
        );
      })}
      <p role="status" className="sr-only">
        {noted && t('neuroMenu.noted', { title: noted.title })}
      </p>
    </>
  );
}
