import type { PublicAnswer, PublicRequest } from '../../api/fetchPublic';
import type { Pushes } from '../../src/bridge/pushes';

/**
 * All that the shell needs of a platform. Two adapters stand behind it, Electron and Chromium, and
 * whatever else the shell does is the same code over both. Rules read nothing from the process.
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
  /** Hands an address to the program that the user has for it. What may leave is decided before. */
  openExternal: (address: string) => void;
  /** The icon of a file or an application as a data address, or null. */
  readFileIcon: (path: string) => Promise<string | null>;
};

/** Answers what ends the subscription, the timer or the service. */
export type Stop = () => void;

export type Application = {
  name: string;
  version: string;
  platform: NodeJS.Platform;
  arch: string;
  /** Whether users have installed it. A development run isn't. */
  isPackaged: boolean;
  isStoreBuild: boolean;
  /** The language of the system, such as `zh-CN`. */
  locale: string;
  /** Where a development run loads its pages from, when not from files. */
  pageServer?: string;
  /** What runs a script of ours in a process of its own, whoever starts it. */
  scriptRunner: { command: string; env?: Record<string, string> };
  /** Loads a compiled module into this process. */
  loadModule: (path: string) => unknown;
  /** Whether the system started it when the user logged in. */
  wasOpenedAtLogin: () => boolean;
  setLoginItem: (item: LoginItem) => void;
  /** False when the application runs already, which then hears `secondStart`. */
  claimSingleInstance: () => boolean;
  on: (event: ApplicationEvent, listener: () => void) => Stop;
  /** Tells of it, closes all windows, unless one refuses, and ends the process. */
  quit: () => void;
};
export type ApplicationEvent = 'activate' | 'secondStart' | 'quit' | 'allWindowsClosed';
export type LoginItem = { openAtLogin: boolean; openAsHidden: boolean };

export type Folders = {
  /** The user's own: what the shell remembers, and the log. */
  data: string;
  /** The built pages. */
  pages: string;
  /** What lies beside the pages: the shell's own files, its images and helpers. */
  application: string;
  /** Where an installed application keeps what isn't packed with its code. */
  resources: string;
  /** For what can be made again at any time. Only macOS needs it. */
  caches: string;
  /** The server for assistants, which other programs start. */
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
  /** The primary one first. */
  list: () => Display[];
  pointer: () => Point;
  onChange: (listener: () => void) => Stop;
};

export type Appearance = {
  isDark: () => boolean;
  onChange: (listener: () => void) => Stop;
};

export type Windows = {
  /** Nothing shows until it is told to. */
  create: (options: WindowOptions) => ShellWindow;
};

export type WindowOptions = Size &
  Partial<Point> & {
    /** The page's own unless given. */
    title?: string;
    minWidth?: number;
    minHeight?: number;
    /** `inset` puts the buttons of macOS into the page, and is `standard` elsewhere. */
    frame?: 'standard' | 'inset' | 'none';
    resizable?: boolean;
    skipTaskbar?: boolean;
    /** Of one size and above all others. On macOS it takes the keys, and its application stays behind. */
    isPanel?: boolean;
    /**
     * Above all others, on every workspace, and seen only where its page draws. It never changes its
     * size for the user, and hears a click also while another application is in front.
     */
    isOverlay?: boolean;
    fullscreenable?: boolean;
    transparent?: boolean;
    hasShadow?: boolean;
    backgroundColor?: string;
    page: PageSettings;
  };

/** Every page has the bridge, nothing else of the system, and a world apart from the bridge's. */
export type PageSettings = {
  /** Whether sound may start before the user touches the page. */
  allowAutoplay: boolean;
  /** False where the shell itself makes room for a player that fills the screen. */
  resizeForFullscreen?: boolean;
  /** Whether its timers keep their pace while nobody sees it. */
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
  /** Back from minimised. */
  restore: () => void;
  /** Asks the listeners of `close` first. */
  close: () => void;
  destroy: () => void;
  isVisible: () => boolean;
  isFocused: () => boolean;
  isMinimized: () => boolean;
  isMaximized: () => boolean;

  getBounds: () => Rectangle;
  /** Its bounds when neither maximised, minimised nor in fullscreen. */
  getNormalBounds: () => Rectangle;
  setBounds: (bounds: Rectangle, options?: { animate?: boolean }) => void;

  isFullScreen: () => boolean;
  setFullScreen: (fullScreen: boolean) => void;
  /** Fullscreen in the same space, which only macOS tells apart. */
  isSimpleFullScreen: () => boolean;
  setSimpleFullScreen: (fullScreen: boolean) => void;

  isAlwaysOnTop: () => boolean;
  setAlwaysOnTop: (onTop: boolean, level?: WindowLevel, relativeLevel?: number) => void;
  setVisibleOnAllWorkspaces: (visible: boolean, options?: { onFullScreen?: boolean }) => void;
  /** The buttons in the title bar of macOS. */
  setButtonsVisible: (visible: boolean) => void;
  setBackgroundColor: (color: string) => void;
  /** Lets the pointer through to what lies below. Its page may hear of it all the same. */
  setClickThrough: (isClickThrough: boolean, options?: { hearsMoves?: boolean }) => void;
  /** By which the platform's own functions know it. */
  getNativeHandle: () => Uint8Array;
  /** What macOS shows behind a page that is transparent there. */
  setMaterial: (material: 'sidebar' | null) => void;
  getTitle: () => string;
  setTitle: (title: string) => void;
  /** Between 0 and 1 on the application's icon; below 0 there is none. */
  setProgress: (fraction: number) => void;

  on: (event: WindowEvent, listener: (event: Cancellable) => void) => Stop;
};
export type WindowLevel = 'normal' | 'floating' | 'screen-saver';

/** Only `close` and `minimize` can be cancelled, the latter where the platform allows it. */
export type WindowEvent =
  | 'readyToShow'
  | 'show'
  | 'hide'
  | 'focus'
  /** Another window has the focus, of whichever application. */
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
  /** A player in the page fills the screen, or no longer does. */
  | 'enterPageFullScreen'
  | 'leavePageFullScreen'
  | 'close'
  | 'closed';
export type Cancellable = { cancel: () => void };

type Push = { [Channel in keyof Pushes]: [Channel, Pushes[Channel]] }[keyof Pushes];

export type ShellPage = {
  id: number;
  getAddress: () => string;
  /** Whether its own frame is on the way to another document. */
  isLoading: () => boolean;
  /** Settles when the page has loaded, and also when it could not. */
  load: (address: string) => Promise<void>;
  reload: () => void;
  /** Runs a script in the page and answers what it gives, once that has settled. */
  run: (script: string) => Promise<unknown>;
  /** Pushes to this page only, on a channel of the bridge. */
  send: (...push: Push) => void;
  focus: () => void;
  openDeveloperTools: () => void;
  /**
   * What the page embeds, in the order of its `window[0]`, `window[1]` and so on: each as itself and all
   * that lies within.
   */
  embeds: () => PageFrame[][];
  /** The page never opens a window by itself; this hears which address it wanted. */
  onOpenWindow: (listener: (address: string) => void) => Stop;
  /** Before the page goes elsewhere: the one listener answers whether it may. */
  onNavigate: (mayNavigate: (address: string) => boolean) => void;
  /** When its own frame is on the way to another document. */
  onLeave: (listener: () => void) => Stop;
  /** After every load that worked, also that of a reload. */
  onLoad: (listener: () => void) => Stop;
  /** After a load of its own frame that failed, unless the next one had taken its place. */
  onLoadFailure: (listener: () => void) => Stop;
  /** After the process that ran the page has ended by itself. Until it loads again, nothing is there. */
  onCrash: (listener: () => void) => Stop;
};

export type PageFrame = {
  /** Equal whenever one looks, as long as the frame is there. */
  handle: unknown;
  getAddress: () => string;
  /** For the user, the script may also do what takes a press, such as to start a player. */
  run: (script: string, options?: { isForUser?: boolean }) => Promise<unknown>;
};

/** Who asks, as the platform knows it, not as the page says. */
export type Sender = { pageId: number; address: string; isTopFrame: boolean };
export type Channels = {
  /** A channel has one handler. What it throws rejects the page's promise, with its message. */
  handle: (channel: string, answer: (sender: Sender, ...payload: unknown[]) => unknown) => Stop;
};

export type FetchPublic = (address: string, request?: PublicRequest) => Promise<PublicAnswer>;

/** Patterns look like `*://*.example.org/*`. */
export type Network = {
  fetch: typeof fetch;
  /** For addresses that come from pages and their links: nothing in the user's own network is asked. */
  fetchPublic: FetchPublic;
  /** Sends the pages' requests elsewhere for which `redirect` answers an address. */
  redirectRequests: (patterns: string[], redirect: (address: string) => string | undefined) => void;
  changeHeaders: (
    patterns: string[],
    change: (headers: Record<string, string>) => Record<string, string>,
  ) => void;
};

/** Shortcuts that work whichever application is in front. */
export type Shortcuts = {
  /** False when another application has it; throws for a text that is no shortcut. */
  register: (accelerator: string, run: () => void) => boolean;
  unregister: (accelerator: string) => void;
  unregisterAll: () => void;
};

export type MenuItem = {
  label?: string;
  type?: 'normal' | 'separator' | 'checkbox' | 'submenu';
  /** An item of the platform's own: it brings label, key and action. */
  role?: MenuRole;
  accelerator?: string;
  icon?: ShellImage;
  checked?: boolean;
  enabled?: boolean;
  submenu?: MenuItem[];
  /** A check box has changed its tick before. */
  choose?: (checked: boolean) => void;
};
export type MenuRole =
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
  /** What could not be read. */
  isEmpty: boolean;
  resize: (size: Size) => ShellImage;
  /** macOS gives it the colour of its menus. */
  asTemplate: () => ShellImage;
};

export type Notifications = {
  isSupported: () => boolean;
  show: (notification: ShellNotification) => void;
};
export type ShellNotification = {
  title: string;
  body: string;
  /** An image file. */
  icon?: string;
  urgency?: 'normal' | 'critical';
  /** Stays until the user acts on it. */
  stays?: boolean;
  actions?: string[];
  onClick?: () => void;
  onAction?: (index: number) => void;
};

export type Dialogs = {
  /** Answers the index of the button. In front of the window, where one is given. */
  ask: (question: Question, window?: ShellWindow) => Promise<number>;
  /** Null when the user cancels. */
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
  /** Where the platform has several kinds: `basic_text` keeps no secret. */
  getBackend?: () => string;
  encrypt: (text: string) => Uint8Array;
  decrypt: (bytes: Uint8Array) => string;
};
