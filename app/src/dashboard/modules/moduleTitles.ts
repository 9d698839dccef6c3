/** The names of the modules, as keys of the dictionaries. */
export const MODULE_TITLES = {
  timer: 'focusPill.title',
  brainDump: 'brainDump.title',
  neuroMenu: 'neuroMenu.title',
  cycle: 'cycleTracker.title',
  noise: 'noiseStrip.title',
  breath: 'breathOrb.title',
  pasteboard: 'pasteBoard.title',
  calendar: 'calendar.title',
  notes: 'desktopNotes.title',
} as const;
