import type { BlockColors } from './energyColors';

export const NEURO_MENU_KEY = 'nefo-neuro-menu-v5';

export type EnergyMenu = {
  id: string;
  type: 'preset' | 'custom';
  title: string;
  /** The user has just added it and written nothing yet. */
  isDraft?: boolean;
  userModified?: boolean;
  categories: readonly EnergyCategory[];
  items: readonly EnergyItem[];
  /** A merge keeps the menu that was changed last. */
  updatedAt?: string;
};

/** A block of a menu. */
export type EnergyCategory = BlockColors & { id: string; title: string };

/** An action. Its category is the id of the block that shows it. */
export type EnergyItem = {
  id: number;
  title: string;
  icon: string;
  color: string;
  category: string;
  /** The user gave an action of the preset menu other words. */
  customTitle?: boolean;
  done?: boolean;
};

/** The cycle tracker once kept a menu of its own, which goes wherever it is met. */
export const LEGACY_CYCLE_ENERGY_MENU_ID = 'custom-cycle-energy-v1';

/** The same list when there is nothing to take out. */
export function stripLegacyCycleEnergyMenu(menus: readonly EnergyMenu[]): readonly EnergyMenu[] {
  const kept = menus.filter(({ id }) => id !== LEGACY_CYCLE_ENERGY_MENU_ID);
  return kept.length < menus.length ? kept : menus;
}

/** Null for what is no list of menus. */
export function readEnergyMenus(stored: unknown): readonly EnergyMenu[] | null {
  if (!Array.isArray(stored)) return null;
  return stored.filter(Boolean).map((menu, index) => ({
    id: `menu-${index}`,
    ...menu,
    categories: listRecords(menu.categories),
    items: listRecords(menu.items),
  }));
}

const listRecords = (value: unknown) => (Array.isArray(value) ? value.filter(Boolean) : []);
