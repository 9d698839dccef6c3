import { join } from 'node:path';
import type { Shell } from '../main/shell';
import type { Tray } from '../runtime/desktopRuntime';
import { buildApplicationMenu } from './application-menu';
import { createMenuIcons } from './menu-icons';
import { formatShortcutLabel } from './shortcut-label';
import { buildTrayMenu } from './tray-menu';

const TRAY_ICON_SIZE = { width: 18, height: 18 };

export type MenusPart = {
  getTrayIconPath: () => string;
  formatShortcutLabel: (accelerator: string | null, locale?: unknown) => string;
  setApplicationMenu: () => void;
  createTray: () => void;
  /** The menu shows how things are when it is built, so whoever changes them calls this. */
  refreshTrayMenu: () => void;
};

export function createMenus(shell: Shell): MenusPart {
  const { application, folders, images, menus } = shell.runtime;
  const getTrayMenuIcon = createMenuIcons(shell.runtime);
  let tray: Tray | null = null;

  const getTrayIconPath = () => join(folders.pages, 'icon16.png');

  function createTray() {
    try {
      const path = getTrayIconPath();
      const icon = images.fromFile(path);
      if (icon.isEmpty) console.warn('[Desktop] Tray icon is empty at path:', path);
      const created = menus.createTray(icon.isEmpty ? icon : icon.resize(TRAY_ICON_SIZE), 'Tavrin');
      created.onClick(created.openMenu);
      tray = created;
      console.log('[Desktop] Tray created successfully');
      refreshTrayMenu();
    } catch (error) {
      console.error('[Desktop] Failed to create tray:', error);
    }
  }

  function refreshTrayMenu() {
    console.log('[Desktop] Refreshing tray menu');
    tray?.setMenu(buildTrayMenu(shell, getTrayMenuIcon));
  }

  return {
    getTrayIconPath,
    formatShortcutLabel: (accelerator, locale = application.locale) =>
      formatShortcutLabel(accelerator, locale, application.platform),
    setApplicationMenu: () => menus.setApplicationMenu(buildApplicationMenu(shell)),
    createTray,
    refreshTrayMenu,
  };
}
