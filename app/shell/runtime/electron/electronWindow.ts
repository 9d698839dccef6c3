/*
 * Creates an Electron window with its page and returns both as objects of functions, with
 * Electron's events translated into the shell's own. A window starts hidden, so the caller has to
 * show it, for example once it hears that the window is ready. Window events and page events run
 * through separate emitters. Listeners can stop a window from closing and a page from navigating,
 * while the other events only inform.
 */
import { join } from 'node:path';
import {
  app,
  BrowserWindow,
  type BrowserWindowConstructorOptions,
  type WebContents,
  type WebFrameMain,
} from 'electron';
import { createEvents } from '../createEvents';
import { createPageEvents } from '../createPageEvents';
import type {
  Cancellable,
  PageFrame,
  ShellPage,
  ShellWindow,
  WindowEvent,
  WindowOptions,
} from '../desktopRuntime';

export function createElectronWindow({
  frame = 'standard',
  isPanel = false,
  isOverlay = false,
  page,
  ...options
}: WindowOptions): ShellWindow {
  // Later entries win. The panel and overlay presets override the caller's options, and what
  // follows them overrides everything: a caller that asks for a resizable panel still gets a fixed
  // one, and no option can show the window at once.
  const window = new BrowserWindow({
    ...options,
    ...(isPanel && PANEL),
    ...(isOverlay && OVERLAY),
    show: false,
    autoHideMenuBar: true,
    frame: frame !== 'none',
    titleBarStyle: frame === 'inset' && process.platform === 'darwin' ? 'hiddenInset' : 'default',
    webPreferences: {
      preload: join(__dirname, 'preload.js'),
      sandbox: true,
      contextIsolation: true,
      nodeIntegration: false,
      autoplayPolicy: page.allowAutoplay
        ? 'no-user-gesture-required'
        : 'document-user-activation-required',
      disableHtmlFullscreenWindowResize: page.resizeForFullscreen === false,
      backgroundThrottling: !page.runsHidden,
    },
  });
  // Otherwise the title of the page would replace the given one as soon as it loads.
  if (options.title) window.on('page-title-updated', (event) => event.preventDefault());
  const events = createEvents<Record<WindowEvent, [Cancellable]>>();
  // Makes a listener that passes an event on under the shell's name. Its cancel does nothing,
  // since these events report what can't be stopped, but listeners get the same argument for each
  // event.
  const tell = (event: WindowEvent) => () => events.emit(event, { cancel() {} });
  window.on('ready-to-show', tell('readyToShow'));
  window.on('show', tell('show'));
  window.on('hide', tell('hide'));
  window.on('focus', tell('focus'));
  window.on('blur', tell('blur'));
  window.on('move', tell('move'));
  window.on('resize', tell('resize'));
  window.on('minimize', tell('minimize'));
  window.on('restore', tell('restore'));
  window.on('maximize', tell('maximize'));
  window.on('unmaximize', tell('unmaximize'));
  window.on('enter-full-screen', tell('enterFullScreen'));
  window.on('leave-full-screen', tell('leaveFullScreen'));
  window.on('enter-html-full-screen', tell('enterPageFullScreen'));
  window.on('leave-html-full-screen', tell('leavePageFullScreen'));
  // Electron looks at the event as soon as its listeners have returned, so cancel has to be called
  // at once and not after waiting for something.
  window.on('close', (event) => events.emit('close', { cancel: () => event.preventDefault() }));
  window.on('closed', tell('closed'));
  // Windows shuts down without asking the application to quit, so page storage has to be written
  // now.
  window.on('session-end', () => window.webContents.session.flushStorageData());

  return {
    id: window.id,
    page: createElectronPage(window.webContents),
    // Worth asking first when a window may have gone, since Electron throws when other methods of
    // a destroyed window are called.
    isDestroyed: () => window.isDestroyed(),

    show: () => window.show(),
    showInactive: () => window.showInactive(),
    hide: () => window.hide(),
    focus: () => window.focus(),
    minimize: () => window.minimize(),
    maximize: () => window.maximize(),
    restore: () => window.restore(),
    close: () => window.close(),
    // Unlike close, this can't be cancelled: Electron skips the close event, but still sends
    // closed.
    destroy: () => window.destroy(),
    isVisible: () => window.isVisible(),
    isFocused: () => window.isFocused(),
    isMinimized: () => window.isMinimized(),
    isMaximized: () => window.isMaximized(),

    getBounds: () => window.getBounds(),
    getNormalBounds: () => window.getNormalBounds(),
    setBounds: (bounds, { animate = false } = {}) => window.setBounds(bounds, animate),

    isFullScreen: () => window.isFullScreen(),
    // The two events that announce a change come from here, before Electron starts it, and only if
    // the state differs. A change that the user makes with the system's own button brings only the
    // later events.
    setFullScreen(fullScreen) {
      if (fullScreen !== window.isFullScreen()) {
        tell(fullScreen ? 'willEnterFullScreen' : 'willLeaveFullScreen')();
      }
      window.setFullScreen(fullScreen);
    },
    isSimpleFullScreen: () => window.isSimpleFullScreen(),
    setSimpleFullScreen: (fullScreen) => window.setSimpleFullScreen(fullScreen),

    isAlwaysOnTop: () => window.isAlwaysOnTop(),
    setAlwaysOnTop: (...place) => window.setAlwaysOnTop(...place),
    setVisibleOnAllWorkspaces(visible, { onFullScreen = false } = {}) {
      window.setVisibleOnAllWorkspaces(visible, { visibleOnFullScreen: onFullScreen });
      // For windows over fullscreen, Electron takes the application's icon off the Dock, and with
      // it the menu bar.
      if (onFullScreen) void app.dock?.show();
    },
    setButtonsVisible: (visible) => window.setWindowButtonVisibility(visible),
    setBackgroundColor: (color) => window.setBackgroundColor(color),
    // With hearsMoves, the page still gets mouse moves while clicks go to what lies below, so it
    // can notice when the pointer reaches something that should take clicks again.
    setClickThrough: (isClickThrough, { hearsMoves = false } = {}) =>
      window.setIgnoreMouseEvents(isClickThrough, { forward: hearsMoves }),
    getNativeHandle: () => window.getNativeWindowHandle(),
    setMaterial: (material) => window.setVibrancy(material),
    getTitle: () => window.getTitle(),
    setTitle: (title) => window.setTitle(title),
    setProgress: (fraction) => window.setProgressBar(fraction),
    on: events.on,
  };
}

/**
 * On macOS, the panel type lets the window float over fullscreen applications without activating
 * its own.
 */
const PANEL: BrowserWindowConstructorOptions = {
  ...(process.platform === 'darwin' && { type: 'panel' }),
  alwaysOnTop: true,
  resizable: false,
  minimizable: false,
  maximizable: false,
  fullscreenable: false,
};

/**
 * On macOS, acceptFirstMouse lets the click that activates the window also reach the page, and the
 * active state keeps the material from turning dull when the window loses focus.
 */
const OVERLAY: BrowserWindowConstructorOptions = {
  transparent: true,
  backgroundColor: '#00000000',
  roundedCorners: false,
  hasShadow: false,
  alwaysOnTop: true,
  acceptFirstMouse: true,
  skipTaskbar: true,
  resizable: false,
  minimizable: false,
  maximizable: false,
  visualEffectState: 'active',
};

function createElectronPage(contents: WebContents): ShellPage {
  const events = createPageEvents();

  // Moves within a document, such as a new hash, keep the page and its scripts alive, and embedded
  // frames don't replace it. Neither counts as leaving.
  contents.on('did-start-navigation', ({ isMainFrame, isSameDocument }) => {
    if (isMainFrame && !isSameDocument) events.emit('leave');
  });
  contents.on('did-finish-load', () => events.emit('load'));
  // When a new load interrupts a running one, Electron reports the old one as failed. The page is
  // still on its way then, so that is no failure.
  contents.on('did-fail-load', (_event, code, _description, _address, isMainFrame) => {
    if (isMainFrame && code !== REPLACED) events.emit('failure');
  });
  contents.on('render-process-gone', (_event, { reason }) => {
    if (reason !== 'clean-exit') events.emit('crash');
  });
  // Electron sends this for navigations that the page or the user starts, but not for load below,
  // which therefore isn't asked about.
  contents.on('will-navigate', (event) => {
    if (!events.mayNavigate(event.url)) event.preventDefault();
  });
  // Electron never opens a window by itself; the address is handed to whoever listens.
  contents.setWindowOpenHandler(({ url }) => {
    events.emit('openWindow', url);
    return { action: 'deny' };
  });

  return {
    id: contents.id,
    getAddress: () => contents.getURL(),
    isLoading: () => contents.isLoadingMainFrame(),
    // The promise resolves even if loading fails, so waiting for it doesn't prove success. The
    // load and failure events tell the outcome.
    load: (address) => contents.loadURL(address).catch(() => {}),
    reload: () => contents.reload(),
    run: (script) => contents.executeJavaScript(script),
    send: (channel, payload) => contents.send(channel, payload),
    focus: () => contents.focus(),
    openDeveloperTools: () => contents.openDevTools(),
    // One list for each frame directly in the page, starting with that frame and followed by those
    // nested in it. If A holds B, and C stands beside A, the result is [[A, B], [C]].
    embeds: () =>
      contents.mainFrame.frames.map((embed) => embed.framesInSubtree.map(describeFrame)),
    ...events.subscriptions,
  };
}

/** Electron throws if a frame that has gone is asked. */
const describeFrame = (frame: WebFrameMain): PageFrame => ({
  handle: frame.frameTreeNodeId,
  getAddress: () => (frame.isDestroyed() ? '' : frame.url),
  // Being async turns Electron's immediate error for a frame that has gone into a rejected
  // promise.
  run: async (script, { isForUser = false } = {}) => frame.executeJavaScript(script, isForUser),
});

/** Electron's code for a load that another one has replaced. */
const REPLACED = -3;
