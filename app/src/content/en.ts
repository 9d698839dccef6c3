/*
 * Gathers the English texts of the application into one object, with a JSON file for each area.
 * FIRST_TEXTS hands this object on as the English translation, beside its Chinese counterpart. A
 * test compares it with the locale that the build scripts read, so each text here must be the same
 * there.
 */
import authPage from './locales/en/authPage.json';
import backup from './locales/en/backup.json';
import brainDump from './locales/en/brainDump.json';
import breathOrb from './locales/en/breathOrb.json';
import calendar from './locales/en/calendar.json';
import canvas from './locales/en/canvas.json';
import common from './locales/en/common.json';
import cycleTracker from './locales/en/cycleTracker.json';
import data from './locales/en/data.json';
import dataModal from './locales/en/dataModal.json';
import desktopNotes from './locales/en/desktopNotes.json';
import edgeDock from './locales/en/edgeDock.json';
import energyBingo from './locales/en/energyBingo.json';
import error from './locales/en/error.json';
import focusPill from './locales/en/focusPill.json';
import helpModal from './locales/en/helpModal.json';
import layout from './locales/en/layout.json';
import layouts from './locales/en/layouts.json';
import levelUp from './locales/en/levelUp.json';
import media from './locales/en/media.json';
import merge from './locales/en/merge.json';
import nav from './locales/en/nav.json';
import neuroMenu from './locales/en/neuroMenu.json';
import noiseStrip from './locales/en/noiseStrip.json';
import pasteBoard from './locales/en/pasteBoard.json';
import pwa from './locales/en/pwa.json';
import reframer from './locales/en/reframer.json';
import settings from './locales/en/settings.json';
import sos from './locales/en/sos.json';
import stuckMode from './locales/en/stuckMode.json';
import xp from './locales/en/xp.json';
import zen from './locales/en/zen.json';

/**
 * The name of each import becomes the first part of its translation keys: the changelog page finds
 * its heading under "common.changelog" because the file is listed here as common. Renaming an
 * import therefore breaks the lookups of its texts, and an imported file has no effect until it is
 * listed. The order does not matter, since texts are found by name.
 */
export const EN_MESSAGES = {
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
