/*
 * Describes the application menu as plain data, which the caller then hands to the system.
 * Settings, updates, the main window and the view menu are made once and placed differently for
 * macOS and for other systems. Language and platform are read when the menu is built, so a later
 * change of the language shows only after building it again.
 */
import type { Shell } from '../main/shell';
import type { MenuItem } from '../runtime/desktopRuntime';
import { getDesktopLocale, getDesktopUiStrings } from '../texts/desktop-locale';
import { getUpdateEntry, type UpdateEntryDeps } from './update-entry';

export type ApplicationMenuDeps = UpdateEntryDeps &
  Pick<Shell, 'runtime' | 'readDesktopPreferences' | 'createSettingsWindow' | 'showMainWindow'>;

/**
 * One object stands at several places in the menus, so nothing may change it.
 */
const SEPARATOR: MenuItem = { type: 'separator' };

/** The menu bar of macOS, or the menus of the windows on other systems. */
export function buildApplicationMenu(shell: ApplicationMenuDeps): MenuItem[] {
  const { application } = shell.runtime;
  const locale = getDesktopLocale(shell.readDesktopPreferences(), null, application.locale);
  const texts = getDesktopUiStrings(locale);
  const isMac = application.platform === 'darwin';

  const settings: MenuItem = {
    label: texts.tray.settings,
    accelerator: isMac ? 'Command+,' : 'Control+,',
    choose: () => shell.createSettingsWindow(),
  };
  // Shares its title with the first item of the tray menu, but shows no accelerator.
  const openMain: MenuItem = {
    label: texts.shortcuts.mainWindowShortcut.title,
    choose: () => shell.showMainWindow(),
  };
  // A list of one item or none, so that spreading it leaves no gap when the entry is switched off.
  const updates = getUpdateEntry(shell, texts);
  const view: MenuItem = { label: 'View', submenu: [{ role: 'togglefullscreen' }] };

  // Without the menu named after the application, settings, updates and quit have their place
  // under File.
  if (!isMac) {
    return [
      { label: 'File', submenu: [settings, ...updates, SEPARATOR, { role: 'quit' }] },
      buildEditMenu([]),
      view,
      { label: 'Window', submenu: [{ role: 'minimize' }, { role: 'zoom' }, openMain] },
    ];
  }
  return [
    {
      label: application.name,
      submenu: [
        { role: 'about', label: 'About Tavrin' },
        SEPARATOR,
        settings,
        ...updates,
        SEPARATOR,
        { role: 'services' },
        SEPARATOR,
        { role: 'hide' },
        { role: 'hideOthers' },
        { role: 'unhide' },
        SEPARATOR,
        { role: 'quit' },
      ],
    },
    { label: 'File', submenu: [{ role: 'close' }] },
    buildEditMenu([{ role: 'pasteAndMatchStyle' }]),
    view,
    {
      label: 'Window',
      role: 'windowMenu',
      submenu: [{ role: 'minimize' }, { role: 'zoom' }, openMain, SEPARATOR, { role: 'front' }],
    },
  ];
}

/**
 * The extra items come directly after paste and before delete. Only macOS passes one,
 * pasteAndMatchStyle.
 */
const buildEditMenu = (otherPastes: MenuItem[]): MenuItem => ({
  label: 'Edit',
  submenu: [
    { role: 'undo' },
    { role: 'redo' },
    SEPARATOR,
    { role: 'cut' },
    { role: 'copy' },
    { role: 'paste' },
    ...otherPastes,
    { role: 'delete' },
    SEPARATOR,
    { role: 'selectAll' },
  ],
});
