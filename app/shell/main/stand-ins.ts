import type { AppShortcutSetting } from '../../src/bridge/requests';
import type { DesktopPreferences } from '../files/desktop-preferences';
import type { DesktopShortcutId } from '../shortcuts/desktop-shortcut-definitions';
import type { DesktopLocale } from '../texts/desktop-locale';

/**
 * What parts that are still to be built do for the others. Who builds one removes its lines here and
 * adds the part to `Shell` and `createShell`; whoever calls them stays as it is.
 */
export const STAND_INS = {
  // Tray and application menu
  getTrayIconPath: () => '',
  formatShortcutLabel: (accelerator: string | null, _locale?: unknown) => accelerator ?? '',
  setApplicationMenu() {},
  createTray() {},
  refreshTrayMenu() {},

  // System-wide and in-app shortcuts
  getDesktopShortcutAccelerator: (
    id: DesktopShortcutId,
    preferences: DesktopPreferences,
  ): string | null => preferences[id],
  listAppShortcuts: async (_locale: DesktopLocale): Promise<AppShortcutSetting[]> => [],
  registerGlobalShortcuts: (): { success: boolean } => ({ success: true }),

  // Quick-add and settings windows
  createQuickAddWindow() {},
  createSettingsWindow(_options?: { tab?: string }) {},
  saveQuickAddWindowState() {},

  // Notes, tasks and the data for other programs
  getTavrinSnapshotStatus: () => ({ ok: false, code: 'snapshot_missing' }),
  writeTavrinDataSnapshot: async (): Promise<{ success: boolean }> => ({ success: false }),

  // Updates
  initializeAutoUpdater() {},
  async checkForAppUpdates() {},
};
