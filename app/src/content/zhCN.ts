/*
 * Collects the Chinese texts of the application, one JSON file per area, into a single object.
 */
import authPage from './locales/zh-CN/authPage.json';
import backup from './locales/zh-CN/backup.json';
import brainDump from './locales/zh-CN/brainDump.json';
import breathOrb from './locales/zh-CN/breathOrb.json';
import calendar from './locales/zh-CN/calendar.json';
import canvas from './locales/zh-CN/canvas.json';
import common from './locales/zh-CN/common.json';
import cycleTracker from './locales/zh-CN/cycleTracker.json';
import data from './locales/zh-CN/data.json';
import dataModal from './locales/zh-CN/dataModal.json';
import desktopNotes from './locales/zh-CN/desktopNotes.json';
import edgeDock from './locales/zh-CN/edgeDock.json';
import energyBingo from './locales/zh-CN/energyBingo.json';
import error from './locales/zh-CN/error.json';
import focusPill from './locales/zh-CN/focusPill.json';
import helpModal from './locales/zh-CN/helpModal.json';
import layout from './locales/zh-CN/layout.json';
import layouts from './locales/zh-CN/layouts.json';
import levelUp from './locales/zh-CN/levelUp.json';
import media from './locales/zh-CN/media.json';
import merge from './locales/zh-CN/merge.json';
import nav from './locales/zh-CN/nav.json';
import neuroMenu from './locales/zh-CN/neuroMenu.json';
import noiseStrip from './locales/zh-CN/noiseStrip.json';
import pasteBoard from './locales/zh-CN/pasteBoard.json';
import pwa from './locales/zh-CN/pwa.json';
import reframer from './locales/zh-CN/reframer.json';
import settings from './locales/zh-CN/settings.json';
import sos from './locales/zh-CN/sos.json';
import stuckMode from './locales/zh-CN/stuckMode.json';
import xp from './locales/zh-CN/xp.json';
import zen from './locales/zh-CN/zen.json';

/**
 * Each import name is also the key of its area, so renaming an import changes the path under which
 * its texts are found. The files are nested and not merged, which lets two areas use the same
 * inner key without one replacing the other; `layout` and `layouts`, for example, stay separate.
 * The order of the entries has no effect on a lookup by key. A new file needs both an import above
 * and an entry here, since the import alone adds nothing to the object.
 */
export const ZH_CN_MESSAGES = {
  authPage,
  edgeDock,
  backup,
  brainDump,
  breathOrb,
  calendar,
  common,
  cycleTracker,
  data,
  dataModal,
  error,
  focusPill,
  helpModal,
  layout,
  layouts,
  levelUp,
  media,
  merge,
  nav,
  neuroMenu,
  noiseStrip,
  pasteBoard,
  pwa,
  reframer,
  settings,
  sos,
  stuckMode,
  xp,
  zen,
  energyBingo,
  desktopNotes,
  canvas,
};
