/*
 * Creates the main window, shows and hides it, and keeps its place in a file. Creation reads the
 * stored state, fits it to the present displays and puts the window into `shell.mainWindow`, which
 * the other methods use. Showing is left to `showMainWindow`, which also carries out a maximising
 * that was put off. Saving runs the same fitting in the other direction, so the file and a new
 * window follow the same limits.
 */
import { isRecord } from '../../src/utils/isRecord';
import { safeReadJson, safeWriteJson } from '../files/json-files';
import { roundStored } from '../files/round-stored';
import type { Rectangle, ShellWindow } from '../runtime/desktopRuntime';
import { findDisplay } from '../runtime/findDisplay';
import { canAccessRendererStorage } from '../storage/renderer-ready';
import { buildRendererStorageRecoveryScript } from '../storage/renderer-storage-scripts';
import { whenStorageIsFound } from '../storage/storage-mark';
import { bringOntoDisplay } from '../windows/display-places';
import { hideWindow } from '../windows/hide-window';
import { installMediaFullscreen } from '../windows/media-fullscreen';
import { reloadAfterCrash } from '../windows/reload-after-crash';
import { getDesktopWindowWebPreferences } from '../windows/shell-pages';
import {
  DEFAULT_MAIN_WINDOW_STATE,
  fitWindowState,
  trackWindowState,
  type WindowState,
} from '../windows/window-state';
import type { MainWindowPart, Shell } from './shell';

type Deps = Pick<
  Shell,
  | 'runtime'
  | 'files'
  | 'mainWindow'
  | 'isQuitting'
  | 'isOwnAddress'
  | 'getPageAddress'
  | 'openExternalSafely'
  | 'readDesktopPreferences'
  | 'logDesktop'
>;

/**
 * The window in which the user works. The shell reads and writes the user's data through its page,
 * so it exists from the start on and is usually hidden instead of closed.
 */
export function createMainWindowPart(shell: Deps): MainWindowPart {
  // Only these two are taken out. The rest is read through `shell` at the time of use, since
  // `mainWindow` and `isQuitting` change and the methods may not be there yet.
  const { runtime, files } = shell;
  /**
   * Windows that still have to be maximised. Maximising shows a window, so one that opens hidden
   * waits until it is shown.
   */
  const toMaximize = new WeakSet<ShellWindow>();

  function createMainWindow({ showWindow = true } = {}) {
    const { restoreMainWindow } = shell.readDesktopPreferences();
    const state = restoreMainWindow
      ? readMainWindowState()
      : sanitizeMainWindowState(DEFAULT_MAIN_WINDOW_STATE);
    // The window is created with its normal bounds, so that it has a size to return to when the
    // user ends the maximising.
    const { isMaximized, ...bounds } = state;
    const window = runtime.windows.create({
      ...bounds,
      frame: 'inset',
      page: {
        ...getDesktopWindowWebPreferences({ allowAutoplay: true }),
        resizeForFullscreen: false,
      },
    });
    // Has to be set before the window is ready, because `showMainWindow` would otherwise find none
    // and create a second one.
    shell.mainWindow = window;

    installMediaFullscreen(window, { platform: runtime.application.platform });
    window.page.onOpenWindow(shell.openExternalSafely);
    window.page.onNavigate((address) => {
      if (shell.isOwnAddress(address)) return true;
      shell.openExternalSafely(address);
      return false;
    });

    // Listens once only: a later event of this kind must not show a window that the user has
    // hidden.
    const stopWaiting = window.on('readyToShow', () => {
      stopWaiting();
      if (showWindow) showMainWindow();
    });
    if (isMaximized) toMaximize.add(window);

    trackWindowState(window, saveMainWindowState, runtime.clock);
    // The preference is read at each event, so a change applies to a window that is already open.
    // During a quit nothing is cancelled, or the window would keep the application from ending.
    for (const event of ['minimize', 'close'] as const) {
      window.on(event, ({ cancel }) => {
        if (shell.isQuitting || !shell.readDesktopPreferences().minimizeToTray) return;
        cancel();
        hideWindow(window);
      });
    }
    // A newer window may already have taken the place, and the end of the old one must not clear
    // it.
    window.on('closed', () => {
      if (shell.mainWindow === window) shell.mainWindow = null;
    });

    window.page.onLoad(() => {
      void recoverStorage(window);
      if (!runtime.application.isPackaged) return;
      shell.logDesktop('info', 'Main window loaded', {
        title: window.getTitle(),
        url: window.page.getAddress(),
        bounds: window.getBounds(),
      });
    });
    reloadAfterCrash(window, runtime.clock);
    void window.page.load(shell.getPageAddress('index.html'));
    if (runtime.application.pageServer && showWindow) window.page.openDeveloperTools();
  }

  async function recoverStorage(window: ShellWindow) {
    try {
      // The window can be destroyed during either wait, hence the check before the script is run.
      await whenStorageIsFound(window.page);
      const hasStorage = await canAccessRendererStorage(window.page);
      if (!hasStorage || window.isDestroyed()) return;
      await window.page.run(buildRendererStorageRecoveryScript());
    } catch (error) {
      // Ends here because the caller doesn't wait for the promise; a rejection would go unhandled.
      const { message } = error as Error;
      console.error('[Storage] Transaction recovery failed', message);
    }
  }

  function showMainWindow() {
    const window = shell.mainWindow;
    if (!window) {
      // Returns without showing anything, as the new window shows itself once it is ready.
      createMainWindow();
      return;
    }
    // `delete` answers true only if the window was still waiting, so it is maximised here once and
    // not each time it is shown.
    if (toMaximize.delete(window)) window.maximize();
    if (window.isMinimized()) window.restore();
    bringOntoDisplay(window, runtime.displays.list());
    window.show();
    window.focus();
  }

  function toggleMainWindowVisibility(): true {
    const window = shell.mainWindow;
    if (window?.isVisible() && !window.isMinimized()) {
      saveMainWindowState(window);
      hideWindow(window);
    } else {
      showMainWindow();
    }
    return true;
  }

  function hasFocusedMainWindow(): boolean {
    const window = shell.mainWindow;
    return Boolean(window?.isVisible() && !window.isMinimized() && window.isFocused());
  }

  const readMainWindowState = (): WindowState =>
    sanitizeMainWindowState(safeReadJson(files.mainWindowState, DEFAULT_MAIN_WINDOW_STATE));

  function saveMainWindowState(window = shell.mainWindow) {
    // In simple full screen nothing is written, and the file keeps the state from before.
    if (!window || window.isDestroyed() || window.isSimpleFullScreen()) return;
    // A window that opened hidden isn't maximised yet. Without the second check, saving it would
    // store false and lose the user's choice.
    const isMaximized = window.isMaximized() || toMaximize.has(window);
    const state = sanitizeMainWindowState({ ...window.getNormalBounds(), isMaximized });
    safeWriteJson(files.mainWindowState, state);
  }

  function sanitizeMainWindowState(state: unknown): WindowState {
    const displays = runtime.displays.list();
    const place = isRecord(state) ? readPlace(state) : null;
    const display = place ? findDisplay(displays, place) : displays[0];
    // Without a stored position the first display counts; without any display, an area at 0, 0 in
    // the default size.
    const workArea = display?.workArea ?? { x: 0, y: 0, ...DEFAULT_MAIN_WINDOW_STATE };
    return fitWindowState(state, workArea, DEFAULT_MAIN_WINDOW_STATE);
  }

  return {
    createMainWindow,
    showMainWindow,
    toggleMainWindowVisibility,
    hasFocusedMainWindow,
    saveMainWindowState,
  };
}

/** Null for a window state without a position. */
function readPlace(state: Record<string, unknown>): Rectangle | null {
  const x = roundStored(state.x);
  const y = roundStored(state.y);
  if (x === undefined || y === undefined) return null;
  // The result serves only to find the display. With x 100, y 50, a width of 0 and no height, it
  // is 1 wide and has the default height.
  const { width, height } = DEFAULT_MAIN_WINDOW_STATE;
  return {
    x,
    y,
    width: Math.max(roundStored(state.width) ?? width, 1),
    height: Math.max(roundStored(state.height) ?? height, 1),
  };
}
