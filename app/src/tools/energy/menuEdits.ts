/*
 * Computes the changes to menus, blocks and actions as new objects, leaving the given ones as they
 * were, so that they can run inside state updates. Actions point to their block by `category`, and
 * the order of both arrays is the order on screen. Edits made while writing carry the block along,
 * so that a block deleted meanwhile can be added again together with the text.
 */
import {
  type BlockColors,
  ENERGY_BLOCK_PALETTES,
  PLAIN_ITEM_COLOR,
} from '../../records/energy/energyColors';
import type { EnergyCategory, EnergyItem, EnergyMenu } from '../../records/energy/energyMenu';
import { PRESET_ENERGY_ITEM_KEYS } from '../../records/energy/energyPresets';
import { moveTo } from '../../records/moveTo';
import { stampAfter } from '../../utils/stampAfter';

export const MOST_MENUS = 3;
export const MOST_BLOCKS = 6;

/**
 * Starts as an unmodified draft without blocks. The first change through `edit` in `useEnergyMenu`
 * clears `isDraft` and sets `userModified`.
 */
export function createMenu(menus: readonly EnergyMenu[]): EnergyMenu {
  return {
    id: `custom-${freeId(menus)}`,
    type: 'custom',
    title: '',
    isDraft: true,
    userModified: false,
    categories: [],
    items: [],
    updatedAt: stampAfter(null),
  };
}

/** The menus in the places that they had before, also those that are deleted now. New ones stand behind them. */
export const keepMenus = (before: readonly EnergyMenu[], latest: readonly EnergyMenu[]) => [
  ...before.map((menu) => latest.find(({ id }) => id === menu.id) ?? menu),
  ...latest.filter(({ id }) => !before.some((menu) => menu.id === id)),
];

/** Another window may have deleted the menu while the user wrote in it. Then it comes back. */
export const withMenu = (menus: readonly EnergyMenu[], menu: EnergyMenu, index: number) =>
  menus.some(({ id }) => id === menu.id) ? menus : menus.toSpliced(index, 0, menu);

export function addBlock(menu: EnergyMenu, title: string): EnergyMenu {
  // Checked on the latest menu, which may have more blocks than the one on screen when the button
  // was pressed.
  if (menu.categories.length >= MOST_BLOCKS) return menu;
  // `Math.random()` stays below 1, so the index stays below the length: with 5 palettes, 0.99
  // gives 4.
  const colors = ENERGY_BLOCK_PALETTES[
    Math.floor(Math.random() * ENERGY_BLOCK_PALETTES.length)
  ] as BlockColors;
  const block = { id: `block-${freeId(menu.categories)}`, title, ...colors };
  return { ...menu, categories: [...menu.categories, block] };
}

/**
 * A deleted block comes back at the end with the new title, but without its former actions.
 */
export function renameBlock(menu: EnergyMenu, block: EnergyCategory, title: string): EnergyMenu {
  const rename = (one: EnergyCategory) => (one.id === block.id ? { ...one, title } : one);
  return { ...menu, categories: withBlock(menu, block).map(rename) };
}

/** Another window may have deleted the block while the user wrote in it. Then it comes back. */
const withBlock = ({ categories }: EnergyMenu, block: EnergyCategory) =>
  categories.some(({ id }) => id === block.id) ? categories : [...categories, block];

/** Deletes a block with all of its actions. */
export function deleteBlock(menu: EnergyMenu, id: string): EnergyMenu {
  // Both lists are filtered, since an action whose block is gone would be stored but shown
  // nowhere.
  return {
    ...menu,
    categories: menu.categories.filter((block) => block.id !== id),
    items: menu.items.filter(({ category }) => category !== id),
  };
}

export function moveBlock(menu: EnergyMenu, id: string, targetId: string): EnergyMenu {
  return { ...menu, categories: moveTo(menu.categories, id, targetId) ?? menu.categories };
}

/**
 * The action goes to the end of the list. A block without an `itemColor` gives it the plain
 * colour.
 */
export function addItem(menu: EnergyMenu, block: EnergyCategory, title: string): EnergyMenu {
  const item = {
    id: freeId(menu.items),
    title,
    icon: 'Sparkles',
    color: block.itemColor || PLAIN_ITEM_COLOR,
    category: block.id,
  };
  return { ...menu, categories: withBlock(menu, block), items: [...menu.items, item] };
}

export function renameItem(
  menu: EnergyMenu,
  block: EnergyCategory,
  id: number,
  title: string,
): EnergyMenu {
  // If the action was deleted meanwhile, the typed title is kept as a new action with a new id.
  if (!menu.items.some((item) => item.id === id)) return addItem(menu, block, title);
  const rename = (item: EnergyItem) => {
    if (item.id !== id) return item;
    // An id listed among the presets is marked as having its own title. Other actions keep their
    // mark, and a missing one becomes false.
    const customTitle = Boolean(PRESET_ENERGY_ITEM_KEYS[id] || item.customTitle);
    return { ...item, title, customTitle };
  };
  return { ...menu, items: menu.items.map(rename) };
}

export function removeItem(menu: EnergyMenu, id: number): EnergyMenu {
  return { ...menu, items: menu.items.filter((item) => item.id !== id) };
}

/**
 * If the list has become shorter than `at`, the action goes to the end.
 */
export function restoreItem(menu: EnergyMenu, item: EnergyItem, at: number): EnergyMenu {
  return { ...menu, items: menu.items.toSpliced(at, 0, item) };
}

export function moveItem(menu: EnergyMenu, id: number, targetId: number): EnergyMenu {
  return { ...menu, items: moveTo(menu.items, id, targetId) ?? menu.items };
}

/** An id from the current time, or from the next millisecond that no record uses yet. */
function freeId(records: readonly { id: string | number }[]): number {
  // Compares endings, because some ids are numbers and others have a prefix. At time 1000, with
  // `block-1000` and `block-1001` taken, the result is 1002.
  const isTaken = (time: number) => records.some(({ id }) => String(id).endsWith(String(time)));
  let time = Date.now();
  while (isTaken(time)) time += 1;
  return time;
}
