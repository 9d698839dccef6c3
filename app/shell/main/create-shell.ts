/*
 * Assembles the shell in two stages. First comes a base object with the state, the page helpers,
 * the runtime and the file paths; then the factories receive that object, or a few callbacks into
 * it, and their methods are copied onto it. Parts reach each other through this one shared object
 * when they are called, so they see its current state. Nothing is opened here: the start steps
 * call the finished methods later.
 */
import { parseReferenceUrl } from '../../src/records/reference/referenceLinks';
import { createChannels } from '../channels/channels';
import { createDesktopPreferences } from '../files/desktop-preferences';
import { getShellFiles } from '../files/shell-files';
import { createMenus } from '../menus/menus';
import { createQuickAddWindowPart } from '../quick-add/quick-add-window';
import { createWaitingCommands } from '../quick-add/waiting-commands';
import type { DesktopRuntime } from '../runtime/desktopRuntime';
import { createSettingsPushes } from '../settings/settings-pushes';
import { createSettingsState } from '../settings/settings-state';
import { createSettingsWindowPart } from '../settings/settings-window';
import { createAppShortcuts } from '../shortcuts/app-shortcuts';
import { createDesktopShortcuts } from '../shortcuts/desktop-shortcuts';
import { createShortcutActions } from '../shortcuts/shortcut-actions';
import { registerSessionInterceptors } from '../sites/site-headers';
import { createRendererStorage } from '../storage/renderer-storage';
import { createDataSnapshot } from '../tasks/data-snapshot';
import { createDesktopLog } from '../texts/desktop-log';
import { createUpdates } from '../updates/updates';
import { createWidgetSurfaces } from '../widgets/widget-surfaces';
import { WidgetWindowManager } from '../widgets/widget-window-manager';
import { keepWindows } from '../windows/keep-windows';
import { openExternalSafely } from '../windows/open-external';
import { createShellPages } from '../windows/shell-pages';
import { createMainWindowPart } from './main-window';
import type { Shell, ShellState } from './shell';

/** Creates all parts of the shell. Each is given the same object, on which it finds the others later. */
export function createShell(platform: DesktopRuntime): Shell {
  // Parts get a runtime whose `windows` has been replaced by the wrapped one, so the windows they
  // create go through `keepWindows`.
  const { findWindow, ...windows } = keepWindows(platform.windows);
  const runtime = { ...platform, windows };
  const { application, folders, clock } = runtime;
  const files = getShellFiles(folders.data);
  // These fields are assigned while the application runs, several of them by the start steps, so
  // whoever reads one has to expect null.
  const state: ShellState = {
    mainWindow: null,
    quickAddWindow: null,
    settingsWindow: null,
    isQuitting: false,
    haptics: null,
    placeIslandWindow: null,
    edgeDock: null,
    tavrinDataSnapshotTimer: null,
    taskService: null,
    sendDesktopNote: null,
    writeBridge: null,
    mcpClientManager: null,
  };
  // The cast covers an object that is still incomplete: the methods of the parts are added only by
  // `Object.assign` below.
  const shell = {
    ...state,
    ...createShellPages(application, folders),
    runtime,
    findWindow,
    files,
    logDesktop: createDesktopLog(files.log, clock),
    // The call inside reaches the imported function, not this method, since a method's name is not
    // a variable in its own body.
    openExternalSafely(url: string) {
      const reference = parseReferenceUrl(url);
      if (!reference) return openExternalSafely(url, runtime.openExternal);
      // The link leads to one of the user's tasks or cards. The main window shows it, since it may
      // exist nowhere on the web.
      const command = { type: 'show-reference', reference } as const;
      // The answer is true at once, without waiting to learn whether the main window took the
      // command.
      void shell.sendCommandToMainWindow(command, { showWindow: true });
      return true;
    },
    registerSessionInterceptors: () => registerSessionInterceptors(runtime.network),
  } as Shell;
  // All arguments are evaluated before the first one is copied. While a factory runs, `shell`
  // therefore lacks the methods of every part in this list, even of those above it. A factory may
  // keep `shell` and look methods up later, but must not call or destructure them right away.
  return Object.assign(
    shell,
    createDesktopPreferences({
      file: files.preferences,
      setLoginItem: application.setLoginItem,
      views: shell,
    }),
    createRendererStorage({
      clock,
      // A function instead of the window itself, which would stay null here forever.
      getMainWindow: () => shell.mainWindow,
      createMainWindow(options) {
        // A part that asks for data during a quit would open a new window, which keeps the
        // application from ending.
        if (!shell.isQuitting) shell.createMainWindow(options);
      },
      showMainWindow: () => shell.showMainWindow(),
    }),
    createDataSnapshot({
      file: files.dataSnapshot,
      version: application.version,
      clock,
      readItems: (...read) => shell.readRendererStorageItems(...read),
    }),
    createMainWindowPart(shell),
    createChannels(shell),
    createSettingsState(shell),
    createSettingsWindowPart(shell),
    { widgetWindowManager: new WidgetWindowManager(shell) },
    createWidgetSurfaces(shell),
    createQuickAddWindowPart(shell),
    createWaitingCommands(shell),
    createDesktopShortcuts(shell),
    createShortcutActions(shell),
    createAppShortcuts(shell),
    createMenus(shell),
    createUpdates(shell),
    createSettingsPushes({
      getWindow: () => shell.settingsWindow,
      getCompleteSettingsState: () => shell.getCompleteSettingsState(),
    }),
  );
}
