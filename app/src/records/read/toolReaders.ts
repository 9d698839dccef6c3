import { readCycleSettings } from '../cycle/cycleSettings';
import { NEURO_MENU_KEY, readEnergyMenus } from '../energy/energyMenu';
import { readXpMultiplier } from '../experience';
import { readThoughts } from '../reframer/reframerThought';
import { readAlert, TIMER_ALERT_KEY } from '../timer/readAlert';
import { TIMER_READERS } from '../timer/timerState';
import { aRecord, aText, listOf } from './readFields';

/** Of the tools for focus and wellbeing. */
export const TOOL_READERS: Record<string, (stored: unknown) => unknown> = {
  ...TIMER_READERS,
  [TIMER_ALERT_KEY]: readAlert,
  'nefo-cycle': readCycleSettings,
  [NEURO_MENU_KEY]: readEnergyMenus,
  'nefo-energy-bingo-v1': aRecord,
  'nefo-reframer-thoughts-v7': readThoughts,
  'nefo-reframer-active-tags-v2': listOf(aText),
  'nefo-xp-multiplier': readXpMultiplier,
};
