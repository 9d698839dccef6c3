export const PRESET_MENU_ID = 'preset-hormones';

/** The blocks of the preset menu with their colours. */
export const PRESET_BLOCKS = {
  dopamine: 'yellow',
  endorphin: 'purple',
  oxytocin: 'rose',
  serotonin: 'emerald',
} as const;

type PresetAction = { key: string; icon: string; category: keyof typeof PRESET_BLOCKS };

/** The actions of the preset menu. Their stored ids are their places here, from 1. */
export const PRESET_ACTIONS = [
  { key: 'jumpingJacks', icon: 'Zap', category: 'dopamine' },
  { key: 'tidyDesk', icon: 'CheckCircle2', category: 'dopamine' },
  { key: 'music', icon: 'Music', category: 'dopamine' },
  { key: 'deepBreath', icon: 'Wind', category: 'serotonin' },
  { key: 'sunshine', icon: 'SunMedium', category: 'serotonin' },
  { key: 'chocolate', icon: 'Smile', category: 'serotonin' },
  { key: 'messageFriend', icon: 'Users', category: 'oxytocin' },
  { key: 'pet', icon: 'Heart', category: 'oxytocin' },
  { key: 'hug', icon: 'Sofa', category: 'oxytocin' },
  { key: 'hiit', icon: 'Dumbbell', category: 'endorphin' },
  { key: 'spicy', icon: 'Flame', category: 'endorphin' },
  { key: 'laugh', icon: 'Laugh', category: 'endorphin' },
  { key: 'coldWater', icon: 'Snowflake', category: 'endorphin' },
] as const satisfies readonly PresetAction[];

/** The keys of the actions' titles in the dictionaries, by the actions' ids. */
export const PRESET_ENERGY_ITEM_KEYS = Object.fromEntries(
  PRESET_ACTIONS.map(({ key }, index) => [index + 1, `neuroMenu.presets.${key}` as const]),
);
