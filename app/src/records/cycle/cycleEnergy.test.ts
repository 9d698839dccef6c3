/*
 * Checks how stages of the cycle get their blocks of the energy menu. The tests choose a stage,
 * read and write its links, and strip links to the old menu. They share one small menu and build
 * settings from the frozen defaults, so each test has an object of its own.
 */
import { expect, it, test } from 'vitest';
import type { EnergyCategoryEntry } from '../energy/energyCategories';
import {
  getEnergyStage,
  getStageEnergySections,
  setStageEnergySections,
  stripLegacyCycleEnergy,
} from './cycleEnergy';
import { DEFAULT_CYCLE_SETTINGS } from './cycleSettings';

const LEGACY = '["custom-cycle-energy-v1","food"]';
/**
 * The cast allows a block with only the three fields that the tested functions read.
 */
const block = (id: string, categoryId: string, isDefault = true) =>
  ({ id, categoryId, isDefault }) as EnergyCategoryEntry;
/**
 * For the menstrual stage, "drive" has the wrong category, and "own" has a fitting one but isn't a
 * default block. Both are therefore missing from the usual blocks.
 */
const blocks = [
  block('drive', 'dopamine'),
  block('relief', 'endorphin'),
  block('warmth', 'oxytocin'),
  block('own', 'oxytocin', false),
];
const settings = (energySections: object) => ({ ...DEFAULT_CYCLE_SETTINGS, energySections });

it('has a stage of its own for PMS', () => {
  expect(getEnergyStage('lutealLate', true)).toBe('pms');
  expect(getEnergyStage('lutealLate', false)).toBe('lutealLate');
  expect(getEnergyStage('lutealEarly', true)).toBe('lutealEarly');
});

// The id "gone" belongs to no block and is still expected, because linked ids aren't compared with
// the menu. An empty list is kept as a choice, whereas a list that becomes empty by stripping
// gives way to the usual blocks.
test.each([
  ['the usual blocks of the preset menu, and none of the user’s own', {}, ['relief', 'warmth']],
  ['the blocks that the user has linked', { menstrual: ['own', 'gone'] }, ['own', 'gone']],
  ['no blocks if the user has unlinked all', { menstrual: [] }, []],
  [
    'the usual blocks if only the old menu was linked',
    { menstrual: [LEGACY] },
    ['relief', 'warmth'],
  ],
  [
    'the usual blocks if the stored value is not a list',
    { menstrual: 'relief' },
    ['relief', 'warmth'],
  ],
])('a stage has %s', (_rule, sections, ids) => {
  expect(getStageEnergySections(settings(sections), 'menstrual', blocks)).toEqual(ids);
});

it('links each block only once, and changes no other stage', () => {
  const before = settings({ pms: ['own'], menstrual: ['relief'] });
  // The second "drive" is dropped, and the order of first appearance stays.
  const after = setStageEnergySections(before, 'menstrual', ['drive', 'own', 'drive']);
  expect(after.energySections).toEqual({ pms: ['own'], menstrual: ['drive', 'own'] });
  expect(after.updatedAt).toBe('2026-09-18T08:24:00.000Z');
});

it('removes links to the old menu, and returns the same object if there are none', () => {
  const clean = settings({ pms: ['own'], menstrual: [] });
  // `toBe` compares identity: unchanged settings must not be copied or get a new time.
  expect(stripLegacyCycleEnergy(clean)).toBe(clean);
  expect(stripLegacyCycleEnergy(DEFAULT_CYCLE_SETTINGS)).toBe(DEFAULT_CYCLE_SETTINGS);

  const old = settings({ pms: ['own', LEGACY], menstrual: [LEGACY], unknown: 'damaged' });
  const cleaned = stripLegacyCycleEnergy(old);
  // The menstrual stage is left undefined, which `toEqual` treats like a missing key. The damaged
  // value isn't a list, so it passes through untouched.
  expect(cleaned.energySections).toEqual({ pms: ['own'], unknown: 'damaged' });
  expect(cleaned).toHaveProperty('updatedAt');
  // The fallback fills only the menstrual stage, as "own" remains for PMS.
  expect(stripLegacyCycleEnergy(old, (stage) => [stage]).energySections).toEqual({
    pms: ['own'],
    menstrual: ['menstrual'],
    unknown: 'damaged',
  });
});
