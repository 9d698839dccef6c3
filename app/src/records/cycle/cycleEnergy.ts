import { stampAfter } from '../../utils/stampAfter';
import { type EnergyCategoryEntry, isLegacyEnergySection } from '../energy/energyCategories';
import type { DetailedCyclePhase } from './cyclePhase';
import type { CycleSettings } from './cycleSettings';

/** The stages in the order in which the settings show them. */
export const CYCLE_STAGES = [
  'menstrual',
  'follicular',
  'ovulatory',
  'lutealEarly',
  'lutealLate',
  'pms',
  'unknown',
] as const;

/**
 * A stage of the cycle with its own links to blocks of the energy menu. With PMS, the end of the luteal
 * phase is a stage of its own.
 */
export type CycleStage = (typeof CYCLE_STAGES)[number];

export function getEnergyStage(phase: DetailedCyclePhase, hasPMS: boolean): CycleStage {
  return hasPMS && phase === 'lutealLate' ? 'pms' : phase;
}

/** The ids of the blocks that are linked to a stage. An empty list is the user's own choice. */
export function getStageEnergySections(
  settings: Pick<CycleSettings, 'energySections'>,
  stage: CycleStage,
  categories: readonly EnergyCategoryEntry[],
): readonly string[] {
  const linked = stripLegacyCycleEnergy(settings).energySections?.[stage];
  if (Array.isArray(linked)) return linked;
  const usual = PHASE_ENERGY_CATEGORIES[stage];
  return categories
    .filter(({ isDefault, categoryId }) => isDefault && usual.includes(categoryId))
    .map(({ id }) => id);
}

export function setStageEnergySections(
  settings: CycleSettings,
  stage: CycleStage,
  ids: readonly string[],
): CycleSettings {
  return replaceSections(settings, { ...settings.energySections, [stage]: [...new Set(ids)] });
}

/**
 * Removes links to the menu that older versions of the tracker had. A stage that had no others gets the
 * ones of `fallback`. Returns the same object if there are none.
 */
export function stripLegacyCycleEnergy<
  Settings extends Pick<CycleSettings, 'energySections' | 'updatedAt'>,
>(settings: Settings, fallback?: (stage: CycleStage) => readonly string[]): Settings {
  let sections = settings.energySections;
  for (const stage of CYCLE_STAGES) {
    const ids = sections?.[stage];
    if (!Array.isArray(ids) || !ids.some(isLegacyEnergySection)) continue;
    const kept = ids.filter((id) => !isLegacyEnergySection(id));
    sections = { ...sections, [stage]: kept.length ? kept : fallback?.(stage) };
  }
  return sections === settings.energySections ? settings : replaceSections(settings, sections);
}

const replaceSections = <Settings extends Pick<CycleSettings, 'updatedAt'>>(
  settings: Settings,
  energySections: CycleSettings['energySections'],
) => ({ ...settings, energySections, updatedAt: stampAfter(settings.updatedAt) });

/** The blocks of the preset menu that suit each stage. */
const PHASE_ENERGY_CATEGORIES: Record<CycleStage, readonly string[]> = {
  menstrual: ['endorphin', 'oxytocin'],
  follicular: ['dopamine', 'serotonin'],
  ovulatory: ['dopamine', 'oxytocin'],
  lutealEarly: ['endorphin', 'serotonin'],
  lutealLate: ['oxytocin', 'serotonin'],
  pms: ['endorphin', 'oxytocin', 'serotonin'],
  unknown: ['dopamine', 'serotonin'],
};
