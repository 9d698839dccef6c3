import { EDGE_RAIL_HEIGHT, type EdgeSurface } from '../../src/bridge/edgeDock';
import type { ShellWindow } from '../runtime/desktopRuntime';
import { installExternalWebLinks } from '../windows/external-web-links';
import { installMediaFullscreen } from '../windows/media-fullscreen';
import { reloadAfterCrash } from '../windows/reload-after-crash';
import { showQuietly } from './dock-layout';
import type { EdgeDock } from './edge-dock';
import { RAIL_WIDTH } from './edge-geometry';
import { hasFloatingVideo } from './hover-rules';

/**
 * Creates a hidden window with the dock's page for one of its surfaces. The dock keeps it for as
 * long as it exists.
 */
export function createDockWindow(dock: EdgeDock, surface: EdgeSurface): ShellWindow {
  const { options, current, timers, hover } = dock;
  const isPanel = surface === 'panel';
  const window = options.windows.create({
    ...(surface === 'rail'
      ? { width: RAIL_WIDTH, height: EDGE_RAIL_HEIGHT }
      : { width: 600, height: 680 }),
    title: 'Tavrin',
    frame: 'none',
    isOverlay: true,
    fullscreenable: isPanel,
    page: { ...options.pageSettings, runsHidden: true },
  });
  const { page } = window;
  window.setAlwaysOnTop(true, 'floating');
  window.setVisibleOnAllWorkspaces(true, { onFullScreen: true });
  window.on('blur', () => hover.scheduleBlur());
  window.on('focus', () => timers.cancel('blurTimer'));
  window.on('close', (event) => {
    event.cancel();
    hover.collapse();
  });
  installExternalWebLinks(page, options.openExternal);
  reloadAfterCrash(window, options.clock);
  if (isPanel) preparePanel(dock, window);
  page.onLeave(() => {
    current.hasKeyboard = false;
    current.isWriting = false;
  });
  page.onLoad(() => {
    if (isPanel) dock.board.monitorBoardMedia();
    if (current.locating && window === dock.dockWindow()) dock.revealLocation();
    dock.notify(true);
    showLoaded(dock, surface, window);
  });
  void options.load(window, surface);
  return window;
}

function preparePanel(dock: EdgeDock, window: ShellWindow) {
  const { current, timers, hover, frames, island, options } = dock;
  installMediaFullscreen(window, {
    platform: options.platform,
    useExistingViewport: () => current.side === 'top' && hasFloatingVideo(current),
    onEnter() {
      current.mediaFullscreen = true;
      island.stopIslandAnimation();
      timers.cancel('railAnimation', 'hoverTimer', 'blurTimer');
      // If the panel was about to close, it stays open, since the player is in it.
      hover.keepOpen();
      island.takePointer();
    },
    onLeave() {
      current.mediaFullscreen = false;
      if (!current.disposed) frames.layout();
    },
  });
  window.page.onLeave(() => {
    current.focusControlsReady = false;
    // The page is loaded anew, so its floating players are gone.
    for (const id of Object.keys(current.floatingMedia)) {
      dock.action({ action: 'floating-media', id, bounds: null });
    }
  });
  window.page.onLoadFailure(() => {
    hover.collapse();
    // The next module that opens gets a new window.
    window.destroy();
  });
}

/** Shows a window that could not be shown before its page had loaded. */
function showLoaded(dock: EdgeDock, surface: EdgeSurface, window: ShellWindow) {
  if (!dock.current.enabled) return;
  if (window === dock.dockWindow()) showQuietly(window);
  if (surface === 'panel' && !dock.current.drag) dock.hover.showModule();
}
