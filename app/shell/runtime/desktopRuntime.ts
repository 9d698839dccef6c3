import type { PublicAnswer, PublicRequest } from '../../api/fetchPublic';
import type { Pushes } from '../../src/bridge/pushes';

/**
 * All that the shell needs of a platform. Two adapters provide it, Electron and Chromium; the rest
 * of the shell is the same code over both, and reads nothing from the process itself.
 */
export type DesktopRuntime = {
  application: Application;
  folders: Folders;
  clock: Clock;
  windows: Windows;
  displays: Displays;
  appearance: Appearance;
  channels: Channels;
  network: Network;
  shortcuts: Shortcuts;
  menus: Menus;
  images: Images;
  notifications: Notifications;
  dialogs: Dialogs;
  clipboard: { writeText: (text: string) => void };
  secretStorage: SecretStorage;
  /**
   * Opens an address with the program that the user has for it. Whether the address is allowed is
   * checked before.
   */
  openExternal: (address: string) => void;
  /** The icon of a file or an application as a data address, or null. */
  readFileIcon: (path: string) => Promise<string | null>;
};

/** Ends a subscription, a timer or a service. */
export type Stop = () => void;

export type Application = {
  name: string;
  version: string;
  platform: NodeJS.Platform;
  arch: string;
  /** True in an installed application, false in a development run. */
  isPackaged: boolean;
  isStoreBuild: boolean;
  /** The language of the system, such as `zh-CN`. */
  locale: string;
  /** The server from which a development run loads its pages. Undefined if they come from files. */
  pageServer?: string;
  /**
   * The command that runs one of our scripts in a process of its own, also when another program
   * starts it.
   */
  scriptRunner: { command: string; env?: Record<string, string> };
  /** Loads a compiled module into this process. */
  loadModule: (path: string) => unknown;
  /** Whether the system started it when the user logged in. */
  wasOpenedAtLogin: () => boolean;
  setLoginItem: (item: LoginItem) => void;
  /** Answers false if the application runs already. That one then gets the event `secondStart`. */
  claimSingleInstance: () => boolean;
  on: (event: ApplicationEvent, listener: () => void) => Stop;
  /** Sends the event `quit`, closes all windows and ends the process, unless a window refuses to close. */
  quit: () => void;
};
export type ApplicationEvent = 'activate' | 'secondStart' | 'quit' | 'allWindowsClosed';
export type LoginItem = { openAtLogin: boolean; openAsHidden: boolean };

export type Folders = {
  /** The user's own folder, with what the shell remembers and the log. */
  data: string;
  /** The built pages. */
  pages: string;
  /** The folder that holds the pages, the shell's own files, its images and helpers. */
  application: string;
  /** The folder for files of an installed application that are not packed with its code. */
  resources: string;
  /** The folder for files that can be made again at any time. Only macOS needs it. */
  caches: string;
  /** The folder of the server for assistants, which other programs start. */
  mcp: string;
};

/** Time as the shell knows it, so that a test can let an hour pass. */
export type Clock = {
  now: () => number;
  after: (milliseconds: number, run: () => void) => Stop;
  every: (milliseconds: number, run: () => void) => Stop;
};

export type Point = { x: number; y: number };
export type Size = { width: number; height: number };
export type Rectangle = Point & Size;

export type Display = { id: number; bounds: Rectangle; workArea: Rectangle };
export type Displays = {
  /** All displays, the primary one first. */
  list: () => Display[];
  pointer: () => Point;
  onChange: (listener: () => void) => Stop;
};

type Appearance = {
  isDark: () => boolean;
  onChange: (listener: () => void) => Stop;
};

export type Windows = {
  /** Creates a hidden window. */
  create: (options: WindowOptions) => ShellWindow;
};

export type WindowOptions = Size &
  Partial<Point> & {
    /** The page's own title is shown unless one is given. */
    title?: string;
    minWidth?: number;
    minHeight?: number;
    /** `inset` puts the window's buttons over the page on macOS, and is the same as `standard` elsewhere. */
    frame?: 'standard' | 'inset' | 'none';
    skipTaskbar?: boolean;
    /**
     * A window of fixed size above all others. On macOS it gets the keys, while another application
     * stays in front.
     */
    isPanel?: boolean;
    /**
     * A transparent window above all others, on every workspace. The user can't resize it. It gets
     * a click even if another application is in front.
     */
    isOverlay?: boolean;
    fullscreenable?: boolean;
    transparent?: boolean;
    backgroundColor?: string;
    page: PageSettings;
  };

/**
 * Every page has the bridge, but no other access to the system. The code of the bridge runs apart
 * from the page's own.
 */
export type PageSettings = {
  /** Whether sound may start before the user touches the page. */
  allowAutoplay: boolean;
  /** False if the shell itself resizes the window when a player fills the screen. */
  resizeForFullscreen?: boolean;
  /** Whether the page's timers keep their pace while the page is hidden. */
  runsHidden?: boolean;
};

export type ShellWindow = {
  id: number;
  page: ShellPage;
  isDestroyed: () => boolean;

  show: () => void;
  showInactive: () => void;
  hide: () => void;
  focus: () => void;
  minimize: () => void;
  maximize: () => void;
  /** Brings a minimised window back. */
  restore: () => void;
  /** Sends the event `close` first, which a listener can cancel. */
  close: () => void;
  destroy: () => void;
  isVisible: () => boolean;
  isFocused: () => boolean;
  isMinimized: () => boolean;
  isMaximized: () => boolean;

  getBounds: () => Rectangle;
  /** The bounds that the window has when it is not maximised, minimised or in fullscreen. */
  getNormalBounds: () => Rectangle;
  setBounds: (bounds: Rectangle, options?: { animate?: boolean }) => void;

  isFullScreen: () => boolean;
  setFullScreen: (fullScreen: boolean) => void;
  /** Fullscreen without a workspace of its own, which exists only on macOS. */
  isSimpleFullScreen: () => boolean;
  setSimpleFullScreen: (fullScreen: boolean) => void;

  isAlwaysOnTop: () => boolean;
  setAlwaysOnTop: (onTop: boolean, level?: WindowLevel, relativeLevel?: number) => void;
  setVisibleOnAllWorkspaces: (visible: boolean, options?: { onFullScreen?: boolean }) => void;
  /** The buttons in the title bar of macOS. */
  setButtonsVisible: (visible: boolean) => void;
  setBackgroundColor: (color: string) => void;
  /**
   * Lets clicks through to what lies below the window. With `hearsMoves`, the page still follows
   * the pointer.
   */
  setClickThrough: (isClickThrough: boolean, options?: { hearsMoves?: boolean }) => void;
  /** The handle by which the platform's own functions know the window. */
  getNativeHandle: () => Uint8Array;
  /** The material that macOS shows behind the transparent parts of the page. */
  setMaterial: (material: 'sidebar' | null) => void;
  getTitle: () => string;
  setTitle: (title: string) => void;
  /** Shows a number between 0 and 1 as progress on the application's icon. A negative one removes it. */
  setProgress: (fraction: number) => void;

  on: (event: WindowEvent, listener: (event: Cancellable) => void) => Stop;
};
type WindowLevel = 'normal' | 'floating' | 'screen-saver';

/** Only `close` and `minimize` can be cancelled, and `minimize` not on every platform. */
export type WindowEvent =
  | 'readyToShow'
  | 'show'
  | 'hide'
  | 'focus'
  /** Another window has got the focus, maybe one of another application. */
  | 'blur'
  | 'move'
  | 'resize'
  | 'minimize'
  | 'restore'
  | 'maximize'
  | 'unmaximize'
  | 'willEnterFullScreen'
  | 'enterFullScreen'
  | 'willLeaveFullScreen'
  | 'leaveFullScreen'
  /** A player in the page has begun to fill the screen, or has ended it. */
  | 'enterPageFullScreen'
  | 'leavePageFullScreen'
  | 'close'
  | 'closed';
export type Cancellable = { cancel: () => void };

type Push = { [Channel in keyof Pushes]: [Channel, Pushes[Channel]] }[keyof Pushes];

export type ShellPage = {
  id: number;
  getAddress: () => string;
  /** Whether the page is loading another document, not counting its frames. */
  isLoading: () => boolean;
  /** Settles when the page has loaded, and also when it could not. */
  load: (address: string) => Promise<void>;
  reload: () => void;
  /** Runs a script in the page and answers its result, once that has settled. */
  run: (script: string) => Promise<unknown>;
  /** Sends a message to this page on a channel of the bridge. */
  send: (...push: Push) => void;
  focus: () => void;
  openDeveloperTools: () => void;
  /**
   * The frames that the page embeds, in the order of its `window[0]`, `window[1]` and so on. Each
   * entry lists a frame and all frames within it.
   */
  embeds: () => PageFrame[][];
  /** Called with the address when the page wants to open a window. The window itself is never opened. */
  onOpenWindow: (listener: (address: string) => void) => Stop;
  /**
   * Called before the page goes to another address, and answers whether it may. There is only one
   * such listener.
   */
  onNavigate: (mayNavigate: (address: string) => boolean) => void;
  /** Called when the page begins to load another document, not counting its frames. */
  onLeave: (listener: () => void) => Stop;
  /** Called after each successful load, also after a reload. */
  onLoad: (listener: () => void) => Stop;
  /** Called when the page could not be loaded, unless another load has already taken its place. */
  onLoadFailure: (listener: () => void) => Stop;
  /** Called when the page's process has crashed. The page stays empty until it is loaded again. */
  onCrash: (listener: () => void) => Stop;
};

export type PageFrame = {
  /** The same value each time, as long as the frame exists. */
  handle: unknown;
  getAddress: () => string;
  /** With `isForUser`, the script may do what needs the user's press, such as starting a player. */
  run: (script: string, options?: { isForUser?: boolean }) => Promise<unknown>;
};

/** The sender of a request, as the platform knows it. The page can't pretend to be another one. */
export type Sender = { pageId: number; address: string; isTopFrame: boolean };
export type Channels = {
  /** A channel has one handler. If it throws, the page's promise is rejected with the same message. */
  handle: (channel: string, answer: (sender: Sender, ...payload: unknown[]) => unknown) => Stop;
};

export type FetchPublic = (address: string, request?: PublicRequest) => Promise<PublicAnswer>;

/** Patterns look like `*://*.example.org/*`. */
export type Network = {
  fetch: typeof fetch;
  /** For addresses that come from pages and their links. Refuses all that lies in the user's own network. */
  fetchPublic: FetchPublic;
  /** Sends requests of pages to another address, if `redirect` answers one. */
  redirectRequests: (patterns: string[], redirect: (address: string) => string | undefined) => void;
  changeHeaders: (
    patterns: string[],
    change: (headers: Record<string, string>) => Record<string, string>,
  ) => void;
};

/** Shortcuts that work while any application is in front. */
export type Shortcuts = {
  /** Answers false if another application has the shortcut. Throws if the text names no shortcut. */
  register: (accelerator: string, run: () => void) => boolean;
  unregisterAll: () => void;
};

export type MenuItem = {
  label?: string;
  type?: 'normal' | 'separator' | 'checkbox' | 'submenu';
  /** One of the platform's own items, which brings its label, keys and action. */
  role?: MenuRole;
  accelerator?: string;
  icon?: ShellImage;
  checked?: boolean;
  enabled?: boolean;
  submenu?: MenuItem[];
  /** For a check box, called after its tick has changed. */
  choose?: (checked: boolean) => void;
};
type MenuRole =
  | 'about'
  | 'services'
  | 'hide'
  | 'hideOthers'
  | 'unhide'
  | 'quit'
  | 'close'
  | 'undo'
  | 'redo'
  | 'cut'
  | 'copy'
  | 'paste'
  | 'pasteAndMatchStyle'
  | 'delete'
  | 'selectAll'
  | 'togglefullscreen'
  | 'minimize'
  | 'zoom'
  | 'front'
  | 'windowMenu';

export type Menus = {
  setApplicationMenu: (items: MenuItem[]) => void;
  createTray: (icon: ShellImage, tooltip: string) => Tray;
};
export type Tray = {
  setMenu: (items: MenuItem[]) => void;
  openMenu: () => void;
  onClick: (listener: () => void) => Stop;
};

export type Images = {
  fromFile: (path: string) => ShellImage;
  fromDataUrl: (address: string) => ShellImage;
};
export type ShellImage = {
  /** True if the image could not be read. */
  isEmpty: boolean;
  resize: (size: Size) => ShellImage;
  /** Lets macOS draw the image in the colour of its menus. */
  asTemplate: () => ShellImage;
};

export type Notifications = {
  isSupported: () => boolean;
  show: (notification: ShellNotification) => void;
};
export type ShellNotification = {
  title: string;
  body: string;
  /** The path of an image file. */
  icon?: string;
  urgency?: 'normal' | 'critical';
  /** Whether the notification stays until the user reacts to it. */
  stays?: boolean;
  actions?: string[];
  onClick?: () => void;
  onAction?: (index: number) => void;
};

export type Dialogs = {
  /** Answers the index of the chosen button. The dialog belongs to the window, if one is given. */
  ask: (question: Question, window?: ShellWindow) => Promise<number>;
  /** Answers null if the user cancels. */
  chooseSavePath: (options: {
    defaultPath: string;
    filters: { name: string; extensions: string[] }[];
  }) => Promise<string | null>;
};
export type Question = {
  type?: 'info' | 'error';
  title?: string;
  message: string;
  detail?: string;
  buttons?: string[];
  defaultButton?: number;
  cancelButton?: number;
};

export type SecretStorage = {
  isAvailable: () => boolean;
  /** The name of the platform's store, where it has several. `basic_text` doesn't encrypt. */
  getBackend?: () => string;
  encrypt: (text: string) => Uint8Array;
  decrypt: (bytes: Uint8Array) => string;
};
