import type { ComponentType } from 'react';
import { ActivityDice } from './ActivityDice';
import { BoardSamples } from './BoardSamples';
import { BreathPatterns } from './BreathPatterns';
import { SeasonAdvice, SeasonRadar } from './SeasonRadar';

/** Samples to try out. Each takes the place of the texts below its key. */
export const DEMOS: Record<string, ComponentType<{ k: string }>> = {
  'board_page.demo': BoardSamples,
  'breath_orb_page.modes': BreathPatterns,
  'energy_menu_page.principle3.dice': ActivityDice,
  'hormone_radar_page.radar': SeasonRadar,
  'hormone_radar_page.details': SeasonAdvice,
};
