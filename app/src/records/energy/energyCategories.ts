import type { TFunction } from 'i18next';
import { type EnergyMenu, LEGACY_CYCLE_ENERGY_MENU_ID } from './energyMenu';
import { getBlockTitle, getEnergyItemTitle, getMenuTitle, isPresetBlock } from './energyTitles';

/** A block of an energy menu, as the cycle tracker lists it. */
export type EnergyCategoryEntry = {
  id: string;
  categoryId: string;
  itemColor: string;
  menuId: string;
  title: string;
  menuTitle: string;
  /** Whether the block belongs to the preset menu. */
  isDefault: boolean;
  /** `restore` says how much energy an action gives back. */
  items: { id: string; icon: string; title: string; restore: number }[];
};

export function buildEnergyCategories(
  menus: readonly EnergyMenu[],
  t: TFunction,
): EnergyCategoryEntry[] {
  return menus.flatMap((menu, index) =>
    menu.categories.map((block) => ({
      id: energyCategoryKey(menu.id, block.id),
      categoryId: block.id,
      itemColor: block.itemColor,
      menuId: menu.id,
      title: getBlockTitle(menu, block, t),
      menuTitle: getMenuTitle(menu, index, t),
      isDefault: menu.type === 'preset' && isPresetBlock(block.id),
      items: menu.items
        .filter(({ category, done }) => category === block.id && !done)
        .map((item) => ({
          id: energyEntryId(menu.id, item.id),
          icon: item.icon,
          title: getEnergyItemTitle(item, t),
          restore: 8,
        })),
    })),
  );
}

// The cycle's settings store both kinds of ids, so their form must not change.

export function energyCategoryKey(menuId: string, blockId: string): string {
  return JSON.stringify([menuId, blockId]);
}

export function energyEntryId(menuId: string, itemId: string | number): string {
  return `energy:${JSON.stringify([menuId, itemId])}`;
}

export function isLegacyEnergySection(id: string): boolean {
  try {
    return JSON.parse(id)?.[0] === LEGACY_CYCLE_ENERGY_MENU_ID;
  } catch {
    return false;
  }
}
