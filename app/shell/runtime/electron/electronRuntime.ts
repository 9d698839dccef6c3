/*
 * Implements the shell's desktop runtime on Electron by wrapping Electron's modules in one object
 * of small functions. The factory first limits what pages may ask for, then connects application
 * events and request rules, and returns the object from which the shell makes its windows, menus
 * and dialogs. Images leave as plain wrappers, and a module-level map from wrapper to native image
 * lets the menu and tray code find the real one again. A module-level set holds the notifications
 * until they close.
 */
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import {
  app,
  BrowserWindow,
  clipboard,
  dialog,
  globalShortcut,
  ipcMain,
  Menu,
  type MenuItemConstructorOptions,
  type NativeImage,
  Notification,
  nativeImage,
  nativeTheme,
  safeStorage,
  screen,
  session,
  shell,
  Tray,
} from 'electron';
import { appId } from '../../../../scripts/pack.json';
import { fetchPublic } from '../../../api/fetchPublic';
import { createEvents } from '../createEvents';
import type {
  ApplicationEvent,
  DesktopRuntime,
  MenuItem,
  ShellImage,
  ShellNotification,
} from '../desktopRuntime';
import { createRequestRules } from '../requestRules';
import { systemClock } from '../systemClock';
import { createElectronWindow } from './electronWindow';

/**
 * The argument with which Windows starts the application at login, since it doesn't tell it in any
 * other way.
 */
const OPENED_AT_LOGIN = '--opened-at-login';

/** The runtime of the installed application. Electron has to be ready before. */
export function createElectronRuntime(): DesktopRuntime {
  const root = app.getAppPath();
  // Windows shows an application's notifications only if its start menu has an entry with the same
  // id.
  if (process.platform === 'win32' && app.isPackaged) app.setAppUserModelId(appId);
  // Comes before the runtime is returned, so no window made through it can load a page while
  // Electron's own permission defaults still hold.
  allowLittle();

  return {
    application: createApplication(),
    folders: {
      data: app.getPath('userData'),
      pages: join(root, 'dist'),
      application: root,
      resources: process.resourcesPath,
      caches: join(app.getPath('home'), 'Library', 'Caches'),
      mcp: join(app.isPackaged ? process.resourcesPath : root, 'mcp'),
    },
    clock: systemClock,
    windows: { create: createElectronWindow },
    displays: {
      list() {
        const primary = screen.getPrimaryDisplay();
        // The primary display has to be first, because findDisplay falls back on the first entry.
        // The filter by id keeps it from being listed twice.
        return [primary, ...screen.getAllDisplays().filter(({ id }) => id !== primary.id)];
      },
      pointer: () => screen.getCursorScreenPoint(),
      onChange(listener) {
        screen.on('display-added', listener);
        screen.on('display-removed', listener);
        screen.on('display-metrics-changed', listener);
        // Electron removes a listener by identity, so the very function that was added has to be
        // passed again.
        return () => {
          screen.off('display-added', listener);
          screen.off('display-removed', listener);
          screen.off('display-metrics-changed', listener);
        };
      },
    },
    appearance: {
      isDark: () => nativeTheme.shouldUseDarkColors,
      onChange(listener) {
        nativeTheme.on('updated', listener);
        return () => void nativeTheme.off('updated', listener);
      },
    },
    channels: {
      handle(channel, answer) {
        ipcMain.handle(channel, ({ sender, senderFrame }, ...payload) => {
          // Electron gives null for a frame that has navigated away or gone by the time it is
          // asked. Such a call counts as coming from an embedded frame with an empty address, so
          // an answer that demands the top frame refuses it.
          const isTopFrame = senderFrame !== null && senderFrame === sender.mainFrame;
          return answer(
            { pageId: sender.id, address: senderFrame?.url ?? '', isTopFrame },
            ...payload,
          );
        });
        // Electron throws if a channel gets a second handler, so this has to run before the same
        // channel is handled again.
        return () => ipcMain.removeHandler(channel);
      },
    },
    network: createNetwork(),
    shortcuts: globalShortcut,
    menus: {
      setApplicationMenu: (items) => Menu.setApplicationMenu(buildMenu(items)),
      createTray(icon, tooltip) {
        const tray = new Tray(toNative(icon));
        tray.setToolTip(tooltip);
        return {
          setMenu: (items) => tray.setContextMenu(buildMenu(items)),
          openMenu: () => tray.popUpContextMenu(),
          onClick(listener) {
            tray.on('click', listener);
            return () => void tray.off('click', listener);
          },
        };
      },
    },
    images: {
      fromFile: (path) => wrapImage(nativeImage.createFromPath(path)),
      fromDataUrl: (address) => wrapImage(nativeImage.createFromDataURL(address)),
    },
    notifications: { isSupported: () => Notification.isSupported(), show: showNotification },
    dialogs: {
      async ask({ defaultButton, cancelButton, ...question }, window) {
        const options = { ...question, defaultId: defaultButton, cancelId: cancelButton };
        // Without a window, or if the window with this id has gone, there is no parent, and the
        // question opens as a dialog of its own instead of being attached.
        const parent = window && BrowserWindow.fromId(window.id);
        const { response } = await (parent
          ? dialog.showMessageBox(parent, options)
          : dialog.showMessageBox(options));
        return response;
      },
      async chooseSavePath(options) {
        const { canceled, filePath } = await dialog.showSaveDialog(options);
        // Callers have to check only for null: both a cancelled dialog and an empty path end up as
        // that.
        return canceled ? null : filePath || null;
      },
    },
    clipboard: { writeText: (text) => clipboard.writeText(text) },
    secretStorage: {
      isAvailable: () => safeStorage.isEncryptionAvailable(),
      getBackend:
        process.platform === 'linux' ? () => safeStorage.getSelectedStorageBackend() : undefined,
      encrypt: (text) => safeStorage.encryptString(text),
      decrypt: (bytes) => safeStorage.decryptString(Buffer.from(bytes)),
    },
    // Nobody waits for the outcome. A failure is only logged, and the caller doesn't learn of it.
    openExternal: (address) => void shell.openExternal(address).catch(console.warn),
    async readFileIcon(path) {
      if (!existsSync(path)) return null;
      return (await app.getFileIcon(path, { size: 'normal' })).toDataURL();
    },
  };
}

function createApplication(): DesktopRuntime['application'] {
  const events = createEvents<Record<ApplicationEvent, []>>();
  app.on('activate', () => events.emit('activate'));
  app.on('second-instance', () => events.emit('secondStart'));
  app.on('before-quit', () => events.emit('quit'));
  // Having a listener here, even one that does nothing, stops Electron from quitting by itself
  // when the last window closes. Whoever hears the event decides that.
  app.on('window-all-closed', () => events.emit('allWindowsClosed'));
  const isMac = process.platform === 'darwin';

  return {
    name: app.name,
    version: app.getVersion(),
    platform: process.platform,
    arch: process.arch,
    isPackaged: app.isPackaged,
    isStoreBuild: Boolean(process.mas),
    locale: app.getLocale(),
    pageServer: app.isPackaged ? undefined : findPageServer(),
    scriptRunner: findScriptRunner(),
    // Loads a native addon. Node fills the exports of the object that it is given, so the result
    // is read from there after the call.
    loadModule(path) {
      const module = { exports: {} };
      process.dlopen(module, path);
      return module.exports;
    },
    wasOpenedAtLogin: () =>
      isMac ? app.getLoginItemSettings().wasOpenedAtLogin : process.argv.includes(OPENED_AT_LOGIN),
    // The shell itself decides whether its window opens hidden, since systems no longer offer that.
    setLoginItem: ({ openAtLogin }) =>
      app.setLoginItemSettings(isMac ? { openAtLogin } : { openAtLogin, args: [OPENED_AT_LOGIN] }),
    // The main process has already asked for this lock before Electron was ready. Asking again in
    // the process that holds it answers true.
    claimSingleInstance: () => app.requestSingleInstanceLock(),
    on: events.on,
    quit: () => app.quit(),
  };
}

/** An installed application runs scripts by its own program, since few users have Node.js. */
function findScriptRunner(): DesktopRuntime['application']['scriptRunner'] {
  const chosen = process.env.TAVRIN_MCP_NODE_COMMAND;
  // The variable wins even in an installed application, and an empty one counts as not set. In
  // development, node is looked up on the path.
  if (chosen || !app.isPackaged) return { command: chosen || 'node' };
  // With this variable, Electron's executable behaves as plain Node.js and runs the script instead
  // of opening the application a second time.
  return { command: process.execPath, env: { ELECTRON_RUN_AS_NODE: '1' } };
}

const findPageServer = () =>
  process.env.TAVRIN_PAGE_SERVER || process.env.VITE_DEV_SERVER_URL || 'http://localhost:5173';

/**
 * Connects the request rules to the default session. No listener is set until the first rule is
 * added, since the callback runs only when the rules change. By then the constant that it reads
 * has its value.
 */
function createNetwork(): DesktopRuntime['network'] {
  const { webRequest } = session.defaultSession;
  const rules = createRequestRules(() => {
    // Electron keeps only the last listener, so it is set again with all patterns.
    const filter = { urls: rules.getPatterns() };
    // The filter holds the patterns of redirects and header changes together, so this also hears
    // requests that only a header rule is for. For those the address is undefined, and the request
    // goes on unchanged.
    webRequest.onBeforeRequest(filter, ({ url }, answer) =>
      answer({ redirectURL: rules.redirect(url) }),
    );
    webRequest.onBeforeSendHeaders(filter, ({ url, requestHeaders }, answer) =>
      answer({ requestHeaders: rules.changeHeaders(url, requestHeaders) }),
    );
  });
  // This fetch is the one of Node.js. Its requests don't pass through the session, so the rules
  // above don't apply to them.
  return { ...rules.network, fetch, fetchPublic };
}

/**
 * Refuses most permissions. Otherwise, a site on a card would get the camera, the location and more
 * when it asks.
 */
function allowLittle() {
  // Names are compared exactly, and whatever is missing here is denied. A page feature that needs
  // another permission has to be added.
  const allowed = ['fullscreen', 'clipboard-sanitized-write', 'notifications'];
  session.defaultSession.setPermissionRequestHandler((_contents, permission, answer) =>
    answer(allowed.includes(permission)),
  );
}

const buildMenu = (items: readonly MenuItem[]): Menu =>
  Menu.buildFromTemplate(items.map(toTemplate));

/**
 * Icon, submenu and choose are taken out because Electron wants them in another form; the
 * remaining properties pass as they are. Submenus go through the same function, to any depth.
 */
const toTemplate = ({ icon, submenu, choose, ...item }: MenuItem): MenuItemConstructorOptions => ({
  ...item,
  icon: icon && toNative(icon),
  submenu: submenu?.map(toTemplate),
  click: choose && (({ checked }) => choose(checked)),
});

/**
 * The keys are held weakly, so a native image can be freed together with its wrapper. An object
 * that didn't come from wrapImage has no entry and gives an empty image instead of an error.
 */
const natives = new WeakMap<ShellImage, NativeImage>();
const toNative = (image: ShellImage) => natives.get(image) ?? nativeImage.createEmpty();

/**
 * Resizing makes a new wrapper with its own entry in the map. Marking as a template changes the
 * native image in place and returns the same wrapper, so everybody who holds that wrapper gets the
 * template.
 */
function wrapImage(native: NativeImage): ShellImage {
  const image: ShellImage = {
    isEmpty: native.isEmpty(),
    resize: (size) => wrapImage(native.resize(size)),
    asTemplate() {
      native.setTemplateImage(true);
      return image;
    },
  };
  natives.set(image, native);
  return image;
}

/**
 * Notifications that are shown. Without this reference, they could be cleaned up, and a click would
 * do nothing.
 */
const shown = new Set<Notification>();

function showNotification({
  stays,
  actions = [],
  onClick,
  onAction,
  ...options
}: ShellNotification) {
  const notification = new Notification({
    ...options,
    timeoutType: stays ? 'never' : 'default',
    actions: actions.map((text) => ({ type: 'button', text })),
  });
  shown.add(notification);
  notification.on('click', () => onClick?.());
  // The index counts from 0 in the order of the given actions: with two buttons, the second one
  // reports 1.
  notification.on('action', ({ actionIndex }) => onAction?.(actionIndex));
  notification.on('close', () => void shown.delete(notification));
  notification.show();
}
