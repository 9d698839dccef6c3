/** The CSS classes that menus store: for a block's background and border, and for its actions. */
export type BlockColors = { bg: string; border: string; itemColor: string };

/** The colours from which a new block gets one. */
export const ENERGY_BLOCK_PALETTES: readonly BlockColors[] = [
  ...['yellow', 'purple', 'rose', 'emerald', 'blue', 'indigo', 'orange', 'cyan'].map(
    getBlockColors,
  ),
  {
    bg: 'bg-slate-50 dark:bg-slate-800/50',
    border: 'border-slate-200 dark:border-slate-700',
    itemColor: 'bg-white dark:bg-slate-700 ring-1 ring-slate-200 dark:ring-slate-600',
  },
];

export const PLAIN_ITEM_COLOR = 'bg-white dark:bg-slate-700';

export function getBlockColors(family: string): BlockColors {
  return {
    bg: `bg-${family}-50/50 dark:bg-${family}-900/10`,
    border: `border-${family}-100 dark:border-${family}-900/30`,
    itemColor: `bg-${family}-100 text-${family}-700 dark:bg-${family}-900/30 dark:text-${family}-300`,
  };
}

/** The colour of an action. One without a colour of its own has that of its block. */
export function resolveEnergyItemColor(
  { color }: { color?: string },
  block?: Partial<BlockColors>,
): string {
  const isPlain = !color || color === PLAIN_ITEM_COLOR || color === NEUTRAL_ITEM_COLOR;
  return (isPlain && block?.itemColor) || color || PLAIN_ITEM_COLOR;
}

const NEUTRAL_ITEM_COLOR = ENERGY_BLOCK_PALETTES.at(-1)?.itemColor;
