import brainDump from './locales/en/brainDump.json';
import breathOrb from './locales/en/breathOrb.json';
import calendar from './locales/en/calendar.json';
import canvas from './locales/en/canvas.json';
import common from './locales/en/common.json';
import cycleTracker from './locales/en/cycleTracker.json';
import energyBingo from './locales/en/energyBingo.json';
import focusPill from './locales/en/focusPill.json';
import media from './locales/en/media.json';
import neuroMenu from './locales/en/neuroMenu.json';
import noiseStrip from './locales/en/noiseStrip.json';
import pasteBoard from './locales/en/pasteBoard.json';
import reframer from './locales/en/reframer.json';

export const EN_MESSAGES = {
  brainDump,
  breathOrb,
  calendar,
  common,
  cycleTracker,
  focusPill,
  media,
  neuroMenu,
  noiseStrip,
  pasteBoard,
  reframer,
  energyBingo,
  canvas,
};
