/*
 * Collects the readers for the app's tools under their storage keys, most of them defined beside
 * the tool they serve. `readStored` merges this record into its own table and replaces an
 * undefined result with the default.
 */
import { isRecord } from '../../utils/isRecord';
import { readCycleSettings } from '../cycle/cycleSettings';
import { NEURO_MENU_KEY, readEnergyMenus } from '../energy/energyMenu';
import { readXpMultiplier } from '../experience';
import { NOTES_KEY, readDesktopNotes } from '../notes/desktopNotes';
import { readThoughts } from '../reframer/reframerThought';
import { readAlert, TIMER_ALERT_KEY } from '../timer/readAlert';
import { TIMER_READERS } from '../timer/timerState';
import { aRecord, aText, listOf, orNull } from './readFields';

/**
 * Both texts must be non-empty, otherwise the whole value is unusable. A stored null never gets
 * here, since `orNull` returns it first.
 */
const readReminderList = (stored: unknown) =>
  isRecord(stored) && aText(stored.id) && aText(stored.name) ? stored : undefined;

/** The readers for the timer, the cycle, the energy menus and the reframer. */
export const TOOL_READERS: Record<string, (stored: unknown) => unknown> = {
  ...TIMER_READERS,
  [TIMER_ALERT_KEY]: readAlert,
  'nefo-cycle': readCycleSettings,
  [NEURO_MENU_KEY]: readEnergyMenus,
  'nefo-energy-bingo-v1': aRecord,
  'nefo-reframer-thoughts-v7': readThoughts,
  'nefo-reframer-active-tags-v2': listOf(aText),
  'nefo-xp-multiplier': readXpMultiplier,
  [NOTES_KEY]: readDesktopNotes,
  'nefo-desktop-notes-reminder-list': orNull(readReminderList),
};
