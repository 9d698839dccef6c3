/*
 * Chooses between a dictionary text and the stored title for menus, blocks and actions.
 */
import type { TFunction } from 'i18next';
import type { EnergyCategory, EnergyItem, EnergyMenu } from './energyMenu';
import { PRESET_BLOCKS, PRESET_ENERGY_ITEM_KEYS } from './energyPresets';

// The titles of the preset menu are translated, even if they were stored in another language.

export function getMenuTitle({ type, title }: EnergyMenu, index: number, t: TFunction): string {
  if (type === 'preset') return t('neuroMenu.energyMenu');
  return title?.trim() || t('neuroMenu.menuName', { index: index + 1 });
}

export function getBlockTitle({ type }: EnergyMenu, { id, title }: EnergyCategory, t: TFunction) {
  return type === 'preset' && isPresetBlock(id) ? t(`neuroMenu.categories.${id}`) : title;
}

export function getEnergyItemTitle(item: EnergyItem | null | undefined, t: TFunction): string {
  // Only the action's id is looked up, not its menu's type: 1 to 13 have a key, and other ids keep
  // their stored title.
  const key = !item || item.customTitle ? undefined : PRESET_ENERGY_ITEM_KEYS[item.id];
  return key ? t(key) : (item?.title ?? '');
}

/**
 * `hasOwn` keeps inherited names such as `toString` from passing as blocks.
 */
export const isPresetBlock = (id: string): id is keyof typeof PRESET_BLOCKS =>
  Object.hasOwn(PRESET_BLOCKS, id);
