import brainDump from './locales/zh-CN/brainDump.json';
import breathOrb from './locales/zh-CN/breathOrb.json';
import calendar from './locales/zh-CN/calendar.json';
import canvas from './locales/zh-CN/canvas.json';
import common from './locales/zh-CN/common.json';
import cycleTracker from './locales/zh-CN/cycleTracker.json';
import energyBingo from './locales/zh-CN/energyBingo.json';
import focusPill from './locales/zh-CN/focusPill.json';
import media from './locales/zh-CN/media.json';
import neuroMenu from './locales/zh-CN/neuroMenu.json';
import noiseStrip from './locales/zh-CN/noiseStrip.json';
import pasteBoard from './locales/zh-CN/pasteBoard.json';
import reframer from './locales/zh-CN/reframer.json';

export const ZH_CN_MESSAGES = {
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
