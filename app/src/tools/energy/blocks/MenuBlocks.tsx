/*
 * Shows a menu for use, not for editing: each block with its actions as chips, which report a
 * press or a hold through `onAct`. It keeps no state of its own, so the caller decides which
 * action shows the check mark by passing `notedId`.
 */
import { useTranslation } from 'react-i18next';
import { resolveEnergyItemColor } from '../../../records/energy/energyColors';
import type { EnergyItem, EnergyMenu } from '../../../records/energy/energyMenu';
import { getBlockTitle, getEnergyItemTitle } from '../../../records/energy/energyTitles';
import { ActionChip } from './ActionChip';
import { BlockPaper } from './BlockPaper';

type MenuBlocksProps = {
  menu: EnergyMenu;
  /** The action that was just added to the tasks. */
  notedId?: number;
  onAct: (item: EnergyItem, isDone: boolean) => void;
};

/** The menu's blocks. A press adds an action to the tasks, a long press adds it as done. */
export function MenuBlocks({ menu, notedId, onAct }: MenuBlocksProps) {
  const { t } = useTranslation();
  return menu.categories.map((block) => {
    // Actions know their block by `category`, and keep the order that they have in `menu.items`.
    const items = menu.items.filter(({ category }) => category === block.id);
    // An empty block of a custom menu is left out. In other menus it stays and shows the text for
    // an empty block.
    if (!items.length && menu.type === 'custom') return null;
    return (
      <BlockPaper key={block.id} block={block} heading={getBlockTitle(menu, block, t)}>
        {!items.length && <li className="text-muted text-note">{t('neuroMenu.emptyState')}</li>}
        {items.map((item) => {
          const color = resolveEnergyItemColor(item, block);
          return (
            <li key={item.id} className="min-w-0 max-w-full">
              <ActionChip
                icon={notedId === item.id ? 'CheckCircle2' : item.icon}
                title={getEnergyItemTitle(item, t)}
                color={color}
                outline={block.itemColor || color}
                onPress={() => onAct(item, false)}
                onHold={() => onAct(item, true)}
              />
            </li>
          );
        })}
      </BlockPaper>
    );
  });
}
