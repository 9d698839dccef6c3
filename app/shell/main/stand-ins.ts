/**
 * What parts that are still to be built do for the others. Who builds one removes its lines here and
 * adds the part to `Shell` and `createShell`; whoever calls them stays as it is.
 */
export const STAND_INS = {
  // Tray and application menu
  setApplicationMenu() {},
  createTray() {},
  refreshTrayMenu() {},

  // Widget windows
  restoreWidgets() {},
  syncWidgetLanguage(_language: string) {},

  // What the system does for pages
  registerSessionInterceptors() {},

  // System-wide shortcuts
  registerGlobalShortcuts: (): { success: boolean } => ({ success: true }),

  // Quick-add and settings windows
  createQuickAddWindow() {},
  createSettingsWindow(_options?: { tab?: string }) {},
  notifySettingsWindow() {},
  saveQuickAddWindowState() {},

  // Notes, tasks and the data for other programs
  writeTavrinDataSnapshot: async (): Promise<{ success: boolean }> => ({ success: false }),

  // Updates
  initializeAutoUpdater() {},
  async checkForAppUpdates() {},
};
