/*
 * Builds the dock out of the shell's parts on macOS. It passes the runtime's services on and wires
 * the dock's events to the log, the tray menu and the haptics. Building it neither shows nor
 * restores anything.
 */
import type { Shell } from '../main/shell';
import { getDesktopWindowWebPreferences } from '../windows/shell-pages';
import { EdgeDock } from './edge-dock';

type Deps = Pick<
  Shell,
  | 'runtime'
  | 'files'
  | 'mainWindow'
  | 'haptics'
  | 'placeIslandWindow'
  | 'widgetWindowManager'
  | 'getPageAddress'
  | 'openExternalSafely'
  | 'refreshTrayMenu'
  | 'logDesktop'
>;

/** Null on all systems but macOS. The new dock stays off until `restore` is called. */
export function createEdgeDock(shell: Deps): EdgeDock | null {
  const { runtime, files, logDesktop, haptics, placeIslandWindow } = shell;
  const { application, clock, windows, displays, channels } = runtime;
  if (application.platform !== 'darwin') return null;

  return new EdgeDock({
    platform: application.platform,
    clock,
    windows,
    displays,
    channels,
    placeIslandWindow,
    getDisplayLayouts: haptics?.displayLayouts,
    // Evaluated anew at each call, since widget windows come and go. The main window may be null,
    // so the receiver has to filter the list.
    getMediaWindows: () => [shell.mainWindow, ...shell.widgetWindowManager.windows.values()],
    openExternal: shell.openExternalSafely,
    // Each of the dock's windows loads the same page, and the `surface` in its address tells the
    // page which one it is.
    load: ({ page }, surface) => page.load(shell.getPageAddress('edge.html', { surface })),
    pageSettings: {
      ...getDesktopWindowWebPreferences({ allowAutoplay: true }),
      resizeForFullscreen: false,
    },
    statePath: files.edgeDock,
    onChange(change) {
      logDesktop('info', 'Dock mode changed', change);
      shell.refreshTrayMenu();
    },
    // Without haptics, a change of module simply gives no feedback.
    onModuleChange: () => haptics?.selection(),
    onError: (message, error) =>
      logDesktop('error', message, { message: (error as Error).message }),
  });
}
