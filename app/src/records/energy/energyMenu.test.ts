/*
 * Runs the default preset menu through `buildEnergyCategories` and checks the titles, ids and
 * actions that come out. Titles are looked up by a real i18next instance with the English
 * messages, so the expected texts depend on that dictionary. The tables below cover ids of the old
 * menu and the colour an action falls back to.
 */
import { createInstance } from 'i18next';
import { expect, test } from 'vitest';
import { EN_MESSAGES } from '../../content/en';
import { defaultNeuroMenus } from './defaultNeuroMenus';
import { buildEnergyCategories, isLegacyEnergySection } from './energyCategories';
import { getBlockColors, resolveEnergyItemColor } from './energyColors';
import type { EnergyMenu } from './energyMenu';

const resources = { en: { translation: EN_MESSAGES } };
const t = await createInstance().init({ lng: 'en', resources });

test('the cycle tracker lists every action that is not done, with lasting ids', () => {
  const preset = defaultNeuroMenus(t)[0] as EnergyMenu;
  const [jacks, desk, music, ...others] = preset.items as EnergyMenu['items'] & { length: 13 };
  // Its block shares the id `dopamine` with the preset, yet keeps its own title because the menu's
  // type is `custom`. The blank title is trimmed to nothing, so the menu is named by its place:
  // index 1 gives "Menu 2".
  const own: EnergyMenu = {
    id: 'custom-1',
    type: 'custom',
    title: ' ',
    categories: [{ id: 'dopamine', title: 'Mine', ...getBlockColors('blue') }],
    items: [],
  };
  // Without `customTitle`, the stored text gives way to the translation for id 1.
  const stored = { ...jacks, title: '5 个开合跳' };
  const items = [
    stored,
    { ...desk, done: true },
    { ...music, title: 'Jazz', customTitle: true },
    ...others,
  ] as EnergyMenu['items'];

  const [drive, relief, , , mine] = buildEnergyCategories([{ ...preset, items }, own], t);
  expect(drive).toMatchObject({
    id: '["preset-hormones","dopamine"]',
    title: '⚡ Drive (Dopamine)',
    menuTitle: 'Dopamine Snacks',
    isDefault: true,
    items: [
      { id: 'energy:["preset-hormones",1]', icon: 'Zap', title: '5 Jumping Jacks', restore: 8 },
      { id: 'energy:["preset-hormones",3]', icon: 'Music', title: 'Jazz' },
    ],
  });
  // The second block is `endorphin`, which has four preset actions.
  expect(relief?.items).toHaveLength(4);
  expect(mine).toMatchObject({ title: 'Mine', menuTitle: 'Menu 2', isDefault: false });
});

// The last id is not JSON, so parsing throws and the answer is false.
test.each([
  ['["custom-cycle-energy-v1","dopamine"]', true],
  ['["preset-hormones","dopamine"]', false],
  ['custom-cycle-energy-v1', false],
])('the id %s belongs to the old menu: %s', (id, expected) => {
  expect(isLegacyEnergySection(id)).toBe(expected);
});

const block = getBlockColors('rose');
/**
 * Must equal the `itemColor` of the last palette, which counts as no colour of its own.
 */
const neutral = 'bg-white dark:bg-slate-700 ring-1 ring-slate-200 dark:ring-slate-600';

test.each([
  ['no colour', undefined, block, block.itemColor],
  ['the colour for actions without one', 'bg-white dark:bg-slate-700', block, block.itemColor],
  ['the neutral colour in a lost block', neutral, undefined, neutral],
  ['a colour of its own', 'bg-blue-100', block, 'bg-blue-100'],
  ['no colour anywhere', undefined, {}, 'bg-white dark:bg-slate-700'],
])('an action with %s', (_name, color, around, expected) => {
  expect(resolveEnergyItemColor({ color }, around)).toBe(expected);
});
