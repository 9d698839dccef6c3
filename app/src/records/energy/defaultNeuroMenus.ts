import type { TFunction } from 'i18next';
import { getBlockColors } from './energyColors';
import type { EnergyMenu } from './energyMenu';
import { PRESET_ACTIONS, PRESET_BLOCKS, PRESET_MENU_ID } from './energyPresets';
import { isPresetBlock } from './energyTitles';

/** The menu with which every user starts. */
export function defaultNeuroMenus(t: TFunction): readonly EnergyMenu[] {
  const preset: EnergyMenu = {
    id: PRESET_MENU_ID,
    type: 'preset',
    title: t('neuroMenu.energyMenu'),
    categories: Object.keys(PRESET_BLOCKS)
      .filter(isPresetBlock)
      .map((id) => ({
        id,
        title: t(`neuroMenu.categories.${id}`),
        ...getBlockColors(PRESET_BLOCKS[id]),
      })),
    items: PRESET_ACTIONS.map(({ key, icon, category }, index) => ({
      id: index + 1,
      title: t(`neuroMenu.presets.${key}`),
      icon,
      color: getBlockColors(PRESET_BLOCKS[category]).itemColor,
      category,
    })),
    // Older than any change, so that a menu from another device replaces it.
    updatedAt: new Date(0).toISOString(),
  };
  return [preset];
}
