/*
 * Builds the tray menu from the preferences, the listed widgets and the state of the edge dock,
 * all read at that moment. Nothing in it updates itself: ticks, labels and greyed items stay as
 * they are until the menu is built again. The preferences are read once, so language, accelerators
 * and the tick for pinned widgets agree with each other. Clicks lead back into the shell, which
 * does the actual work.
 */
import type { ListedWidget } from '../../src/bridge/widgets';
import { getWidgetsAlwaysOnTop } from '../files/desktop-preferences';
import type { Shell } from '../main/shell';
import type { MenuItem, ShellImage } from '../runtime/desktopRuntime';
import type { DesktopShortcutId } from '../shortcuts/desktop-shortcut-definitions';
import { getDesktopLocale, getDesktopUiStrings } from '../texts/desktop-locale';
import { getWidgetTitle } from '../widgets/widget-window';
import { getWidgetMenuIconKey, type TrayMenuIconKey } from './menu-icons';
import { getUpdateEntry, type UpdateEntryDeps } from './update-entry';

export type TrayMenuDeps = UpdateEntryDeps &
  DockItemDeps &
  Pick<
    Shell,
    | 'runtime'
    | 'widgetWindowManager'
    | 'readDesktopPreferences'
    | 'updateDesktopPreferences'
    | 'getDesktopShortcutAccelerator'
    | 'runDesktopShortcutAction'
    | 'revealWidgetWindow'
    | 'showMainWindow'
    | 'createQuickAddWindow'
    | 'createSettingsWindow'
  >;
type DockItemDeps = Pick<Shell, 'edgeDock' | 'refreshTrayMenu'>;

const SEPARATOR: MenuItem = { type: 'separator' };

/** The tray menu as things are now. It offers everything that works without the main window. */
export function buildTrayMenu(
  shell: TrayMenuDeps,
  getIcon: (key: TrayMenuIconKey) => ShellImage,
): MenuItem[] {
  const { application } = shell.runtime;
  const preferences = shell.readDesktopPreferences();
  const locale = getDesktopLocale(preferences, null, application.locale);
  const texts = getDesktopUiStrings(locale);
  const widgets = shell.widgetWindowManager.listWidgets();

  // Title and accelerator come from the shortcut's id, and a click does what the shortcut does
  // unless another action is given. The main window and quick add give their own. A shortcut that
  // is not set yields null, which becomes undefined so that the item shows no keys.
  const shortcut = (
    id: DesktopShortcutId,
    icon?: TrayMenuIconKey,
    choose: () => unknown = () => shell.runDesktopShortcutAction(id),
  ): MenuItem => ({
    label: texts.shortcuts[id].title,
    accelerator: shell.getDesktopShortcutAccelerator(id, preferences) ?? undefined,
    icon: icon && getIcon(icon),
    choose: () => void choose(),
  });
  // The type gives title and picture, but the id finds the window, so two widgets of one type
  // would look alike and still open separately.
  const openWidget = ({ id, type }: ListedWidget): MenuItem => ({
    label: getWidgetTitle(type, locale),
    icon: getIcon(getWidgetMenuIconKey(type)),
    choose: () => void shell.revealWidgetWindow(id),
  });

  return [
    shortcut('mainWindowShortcut', 'main', () => shell.showMainWindow()),
    SEPARATOR,
    shortcut('notesShortcut'),
    shortcut('quickAddShortcut', 'quickAdd', () => shell.createQuickAddWindow()),
    shortcut('quickCaptureShortcut', 'brainDump'),
    shortcut('focusTimerShortcut', 'focus'),
    shortcut('boardShortcut', 'board'),
    shortcut('calendarShortcut', 'calendar'),
    ...(application.platform === 'darwin' ? buildDockItems(shell, locale === 'zh-CN') : []),
    {
      label: texts.tray.widgetsAlwaysOnTop,
      type: 'checkbox',
      checked: getWidgetsAlwaysOnTop(preferences),
      choose(widgetsAlwaysOnTop) {
        // Saves first and touches the windows only if that worked, so that they don't differ from
        // the stored preference. The argument is the new state of the tick.
        const isSaved = shell.updateDesktopPreferences({ widgetsAlwaysOnTop }) !== null;
        if (isSaved) shell.widgetWindowManager.setAllPinned(widgetsAlwaysOnTop);
      },
    },
    {
      label: texts.tray.settings,
      icon: getIcon('settings'),
      choose: () => shell.createSettingsWindow(),
    },
    ...getUpdateEntry(shell, texts),
    SEPARATOR,
    {
      label: texts.tray.closeAllWidgets,
      enabled: widgets.length > 0,
      // The item is greyed out if no widget was listed when the menu was built.
      choose: () => shell.widgetWindowManager.closeAllWidgets(),
    },
    ...(widgets.length
      ? [SEPARATOR, { label: texts.tray.openWidgets, submenu: widgets.map(openWidget) }]
      : []),
    SEPARATOR,
    { label: texts.tray.quit, choose: () => application.quit() },
  ];
}

/** The items that put the edge dock at a side or at the top. At most one of them has a tick. */
function buildDockItems(shell: DockItemDeps, isChinese: boolean): MenuItem[] {
  // For an enabled dock at the top, only the island is ticked; at any other side, only the
  // sidebar. A disabled or absent dock leaves both without a tick.
  const dock = shell.edgeDock?.current;
  const isAtTop = dock?.side === 'top';
  // Being at the right place is not enough for a tick: without a dock, isHere is true for the
  // sidebar, and only the check of enabled keeps it clear.
  const item = (label: string, mode: 'sidebar' | 'island', isHere: boolean): MenuItem => ({
    label,
    type: 'checkbox',
    checked: Boolean(dock?.enabled) && isHere,
    // Ticking an item moves the dock to its mode. Clicking the ticked one takes the tick away and
    // switches the dock off, with a reason such as menu-sidebar.
    choose(checked) {
      if (checked) shell.edgeDock?.setMode(mode);
      else shell.edgeDock?.setEnabled(false, `menu-${mode}`);
      // If there is no dock, the click has ticked the item anyway, so the menu is built anew.
      shell.refreshTrayMenu();
    },
  });
  return [
    item(isChinese ? '侧边栏' : 'Sidebar', 'sidebar', !isAtTop),
    item(isChinese ? '灵动岛' : 'Dynamic Island', 'island', isAtTop),
  ];
}
