/*
 * Gives the modules their icons, under the same keys as `MODULE_TITLES`, since `UnbuiltModule`
 * reads both with one `id`.
 */
import {
  AudioLinesIcon,
  BrainIcon,
  CalendarIcon,
  LayoutDashboardIcon,
  RadarIcon,
  StickyNoteIcon,
  TimerIcon,
  UtensilsIcon,
  WindIcon,
} from 'lucide-react';

export const MODULE_ICONS = {
  timer: TimerIcon,
  brainDump: BrainIcon,
  neuroMenu: UtensilsIcon,
  cycle: RadarIcon,
  noise: AudioLinesIcon,
  breath: WindIcon,
  pasteboard: LayoutDashboardIcon,
  calendar: CalendarIcon,
  notes: StickyNoteIcon,
};
