/*
 * Gives each stage its colour in the chart and its translated name; both luteal stages share a
 * colour, and `unknown` has a name but no colour.
 */
import type { TFunction } from 'i18next';
import type { CycleStage } from '../../../records/cycle/cycleEnergy';

/** The stages that have a colour and a description. */
export type KnownStage = Exclude<CycleStage, 'unknown'>;

export const CYCLE_STAGE_COLORS: Record<KnownStage, string> = {
  menstrual: '#94a3b8',
  follicular: '#86b89a',
  ovulatory: '#e8b34f',
  lutealEarly: '#d78a70',
  lutealLate: '#d78a70',
  pms: '#bf735d',
};

export function getStageLabel(stage: CycleStage, t: TFunction): string {
  return stage === 'pms'
    ? t('cycleTracker.radar.pmsLabel')
    : t(`cycleTracker.radar.phases.${stage}`);
}
