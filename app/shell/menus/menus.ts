/*
 * Ties the menus to the runtime and holds the one tray that they share. The tray exists only after
 * createTray has succeeded, and until then a refresh changes nothing. Each refresh builds the
 * whole menu from the current state, while the pictures are reused.
 */
import { join } from 'node:path';
import type { MenusPart } from '../main/shell';
import type { Tray } from '../runtime/desktopRuntime';
import { type ApplicationMenuDeps, buildApplicationMenu } from './application-menu';
import { createMenuIcons } from './menu-icons';
import { formatShortcutLabel } from './shortcut-label';
import { buildTrayMenu, type TrayMenuDeps } from './tray-menu';

const TRAY_ICON_SIZE = { width: 18, height: 18 };

export function createMenus(shell: ApplicationMenuDeps & TrayMenuDeps): MenusPart {
  const { application, folders, images, menus } = shell.runtime;
  const getTrayMenuIcon = createMenuIcons(shell.runtime);
  let tray: Tray | null = null;

  const getTrayIconPath = () => join(folders.pages, 'icon16.png');

  // A failure is logged and goes no further, so the application can run without a tray. The tray
  // is stored before the refresh, which would otherwise find none.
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
    // Without a tray, the menu isn't even built, since the optional call skips its argument too.
    tray?.setMenu(buildTrayMenu(shell, getTrayMenuIcon));
  }

  return {
    getTrayIconPath,
    // Falls back to the application's locale, not to the language in the preferences.
    formatShortcutLabel: (accelerator, locale = application.locale) =>
      formatShortcutLabel(accelerator, locale, application.platform),
    setApplicationMenu: () => menus.setApplicationMenu(buildApplicationMenu(shell)),
    createTray,
    refreshTrayMenu,
  };
}
