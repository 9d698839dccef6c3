import { isRecord } from '../../utils/isRecord';
import {
  aFlag,
  anId,
  aShownText,
  aText,
  aTime,
  listOf,
  oneOf,
  readFields,
} from '../read/readFields';
import { readList } from '../read/readList';
import type { BlockColors } from './energyColors';
import { PRESET_MENU_ID } from './energyPresets';

export const NEURO_MENU_KEY = 'nefo-neuro-menu-v5';

export type EnergyMenu = {
  id: string;
  type: 'preset' | 'custom';
  title: string;
  /** Whether the user has just added the menu and not changed it yet. */
  isDraft?: boolean;
  userModified?: boolean;
  categories: readonly EnergyCategory[];
  items: readonly EnergyItem[];
  /** When two devices have changed a menu, the newer one is kept. */
  updatedAt?: string;
};

/** A block of a menu. */
export type EnergyCategory = BlockColors & { id: string; title: string };

/** An action. `category` is the id of its block. */
export type EnergyItem = {
  id: number;
  title: string;
  icon: string;
  color: string;
  category: string;
  /** Whether the user has renamed an action of the preset menu. */
  customTitle?: boolean;
  done?: boolean;
};

/** Older versions of the cycle tracker had a menu of their own. It is removed wherever it is found. */
export const LEGACY_CYCLE_ENERGY_MENU_ID = 'custom-cycle-energy-v1';

/** Returns the same list if the old menu isn't in it. */
export function stripLegacyCycleEnergyMenu(menus: readonly EnergyMenu[]): readonly EnergyMenu[] {
  const kept = menus.filter(({ id }) => id !== LEGACY_CYCLE_ENERGY_MENU_ID);
  return kept.length < menus.length ? kept : menus;
}

/** Reads a stored list of menus. Undefined if the value is not a list. */
export const readEnergyMenus = (stored: unknown): readonly EnergyMenu[] | undefined =>
  Array.isArray(stored)
    ? readList(stored, (menu) => readMenu(menu, `menu-${stored.indexOf(menu)}`))
    : undefined;

function readMenu(stored: unknown, name: string): EnergyMenu | undefined {
  if (!isRecord(stored) || !Object.keys(stored).length) return;
  const menu = readFields<Partial<EnergyMenu>>(stored, MENU_FIELDS);
  const { id = name, title = '', categories = [], items = [] } = menu;
  const type = menu.type ?? (id === PRESET_MENU_ID ? 'preset' : 'custom');
  const isWhole = menu.id && menu.type && menu.title === title && menu.categories && menu.items;
  return isWhole ? (menu as EnergyMenu) : { ...menu, id, type, title, categories, items };
}

/** Reads a stored block or action. */
export function readEnergyEntry(stored: unknown): EnergyCategory | EnergyItem | undefined {
  if (!isRecord(stored) || !Object.keys(stored).length) return;
  const entry = readFields<Partial<EnergyCategory & EnergyItem>>(stored, ENTRY_FIELDS);
  const { title = '', id = `unnamed-${title}` } = entry;
  const isWhole = entry.id === id && entry.title === title;
  return (isWhole ? entry : { ...entry, id, title }) as EnergyCategory | EnergyItem;
}

const ENTRY_FIELDS = {
  id: anId,
  title: aShownText,
  bg: aText,
  border: aText,
  itemColor: aText,
  icon: aText,
  color: aText,
  category: anId,
  customTitle: aFlag,
  done: aFlag,
};

const MENU_FIELDS = {
  id: aText,
  type: oneOf('preset', 'custom'),
  title: aShownText,
  isDraft: aFlag,
  userModified: aFlag,
  categories: listOf(readEnergyEntry),
  items: listOf(readEnergyEntry),
  updatedAt: aTime,
};
