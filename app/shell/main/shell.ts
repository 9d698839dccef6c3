import type { DesktopCommand, WidgetCommand } from '../../src/bridge/pushes';
import type { AppShortcutSetting, Result, SettingsState } from '../../src/bridge/requests';
import type { WidgetType } from '../../src/bridge/widgets';
import type { PlaceIslandWindow } from '../dock/dock-state';
import type { EdgeDock } from '../dock/edge-dock';
import type { createDesktopPreferences, DesktopPreferences } from '../files/desktop-preferences';
import type { ShellFiles } from '../files/shell-files';
import type { McpClientManager } from '../mcp/mcp-client-manager';
import type { createMacHaptics } from '../native/mac-haptics';
import type { SendDesktopNote } from '../notes/desktop-note-sender';
import type { DesktopRuntime, ShellWindow, Stop } from '../runtime/desktopRuntime';
import type { createSettingsPushes } from '../settings/settings-pushes';
import type { DesktopShortcutId } from '../shortcuts/desktop-shortcut-definitions';
import type { createRendererStorage } from '../storage/renderer-storage';
import type { createDataSnapshot } from '../tasks/data-snapshot';
import type { TaskService } from '../tasks/task-service';
import type { McpBridge } from '../tasks/write-bridge';
import type { DesktopLocale } from '../texts/desktop-locale';
import type { LogDesktop } from '../texts/desktop-log';
import type { WidgetWindowManager } from '../widgets/widget-window-manager';
import type { createShellPages } from '../windows/shell-pages';

/**
 * The running application: its state, and what its parts do for each other. The factory of each
 * part takes a `Pick` of this type with what the part needs, and the part calls others only when
 * something happens. So the order of creation is free, and no part imports another. To keep it so,
 * this file must not import any module that imports `Shell`.
 */
export type Shell = ShellState &
  ReturnType<typeof createShellPages> &
  ReturnType<typeof createDesktopPreferences> &
  ReturnType<typeof createRendererStorage> &
  ReturnType<typeof createDataSnapshot> &
  ReturnType<typeof createSettingsPushes> &
  MainWindowPart &
  ChannelsPart &
  SettingsStatePart &
  SettingsWindowPart &
  WidgetSurfaces &
  QuickAddWindowPart &
  WaitingCommandsPart &
  UpdatesPart &
  DesktopShortcutsPart &
  ShortcutActionsPart &
  AppShortcutsPart &
  MenusPart & {
    runtime: DesktopRuntime;
    /** The window whose page has this id, if the shell has opened it. */
    findWindow: (pageId: number) => ShellWindow | undefined;
    files: ShellFiles;
    widgetWindowManager: WidgetWindowManager;
    logDesktop: LogDesktop;
    openExternalSafely: (url: string) => boolean;
    registerSessionInterceptors: () => void;
  };

export type ShellState = {
  mainWindow: ShellWindow | null;
  quickAddWindow: ShellWindow | null;
  settingsWindow: ShellWindow | null;
  /**
   * True while the application quits. Windows then close instead of hiding, and open widgets stay
   * in their file for the next start.
   */
  isQuitting: boolean;
  /** Makes the trackpad tick, and knows the notches of the displays. */
  haptics: ReturnType<typeof createMacHaptics> | null;
  /** Puts the dock's windows over the menu bar. Null if the native helper can't do that. */
  placeIslandWindow: PlaceIslandWindow | null;
  /** The dock at the edge of the screen. Null on all systems but macOS. */
  edgeDock: EdgeDock | null;
  /** Stops writing snapshots of the data. Null while none are written. */
  tavrinDataSnapshotTimer: Stop | null;
  /** Writes tasks and cards for everything outside the pages. Null until the application has started. */
  taskService: TaskService | null;
  /** Makes tasks, cards or reminders of notes. Null until the task service exists. */
  sendDesktopNote: SendDesktopNote | null;
  /** Lets other programs reach the task service. */
  writeBridge: McpBridge | null;
  /** Starts the MCP servers that the user lets the application use. Null until one is needed. */
  mcpClientManager: McpClientManager | null;
};

export type MainWindowPart = {
  createMainWindow: (options?: { showWindow?: boolean }) => void;
  /** Creates the window if there is none. */
  showMainWindow: () => void;
  /** Hides the window if it is visible, even behind others, and shows it otherwise. */
  toggleMainWindowVisibility: () => true;
  hasFocusedMainWindow: () => boolean;
  saveMainWindowState: (window?: ShellWindow | null) => void;
};

type CommandsPart = {
  /** Answers whether the main window can hear the command. With `showWindow`, it comes to the front first. */
  sendCommandToMainWindow: (
    command: DesktopCommand,
    options?: { showWindow?: boolean },
  ) => Promise<boolean>;
  /** For commands that must not get lost: waits until the main window has stored the result, or could not. */
  deliverCommand: (command: DesktopCommand) => Promise<Result>;
};

export type ChannelsPart = CommandsPart & { registerIpcHandlers: () => void };

export type SettingsStatePart = {
  getDesktopSettingsState: (locale?: unknown) => SettingsState;
  /** Includes the shortcuts of the pages, which have to be read from page storage. */
  getCompleteSettingsState: (locale?: unknown) => Promise<SettingsState>;
};

export type SettingsWindowPart = {
  /** Opens the settings window or brings it to the front. Without a tab, it shows the last one asked for. */
  createSettingsWindow: (options?: { tab?: unknown }) => ShellWindow;
};

export type WidgetSurfaces = {
  /** Answers whether the widget has a window. */
  sendCommandToWidget: (id: string, command: WidgetCommand) => boolean;
  syncWidgetLanguage: (locale: unknown) => void;

  /** The id of the widget of this type, or null if the user can't see it. */
  getExpandedWidgetByType: (type: WidgetType) => string | null;
  revealWidgetWindow: (id: string) => ShellWindow | null;
  /** Both answer whether the widget has gone from the screen. */
  collapseWidgetWindow: (id: string) => Promise<boolean>;
  minimizeWidgetWindow: (id: string) => Promise<boolean>;

  /** Each shows its widget or hides it. If the main window has the focus, it gets a command instead. */
  openQuickCaptureWidget: () => Promise<boolean>;
  openBoardWidget: () => Promise<boolean>;
  openCalendarWidget: () => Promise<boolean>;
  toggleFocusTimerSurface: () => Promise<boolean>;
};

export type QuickAddWindowPart = {
  /** Opens the quick-add window. If it is visible, closes it, so that the same keys do both. */
  createQuickAddWindow: () => ShellWindow | undefined;
  /** Answers the window's new height, or null if there is no window. */
  setQuickAddWindowHeight: (height: unknown) => number | null;
  /** Closes the window on the user's own wish, which also drops its text. */
  dismissQuickAdd: () => void;
  /** Keeps a text that was not sent yet, with which the window opens the next time. */
  keepQuickAddText: (text: string) => void;
  saveQuickAddWindowState: () => void;
};

export type WaitingCommandsPart = {
  /**
   * Keeps a command that the main window could not store, and sends it again later. Answers false
   * if no file can hold the command, but a page still shows it (`isShown`).
   */
  keepCommand: (command: DesktopCommand, options?: { isShown?: boolean }) => boolean;
  /** Sends the waiting commands again and again, until the main window has stored them all. */
  deliverWaitingCommands: () => Promise<void>;
  /** Drops the waiting commands when the user who gave them has left this device. */
  forgetWaitingCommands: () => void;
};

export type UpdateResult = {
  success: boolean;
  /** What the update client has found. */
  result?: unknown;
  error?: unknown;
  /** Set if nobody looked for an update. */
  skipped?: true;
};

export type UpdatesPart = {
  initializeAutoUpdater: () => void;
  /** Never throws. Message boxes appear only if the user has asked for the check. */
  checkForAppUpdates: (options?: { userInitiated?: boolean }) => Promise<UpdateResult>;
};

export type DesktopShortcutsPart = {
  /** Null for a shortcut that is off. */
  getDesktopShortcutAccelerator: (
    id: DesktopShortcutId,
    preferences?: DesktopPreferences,
  ) => string | null;
  /** Registers all shortcuts that no other program has taken. */
  registerGlobalShortcuts: (preferences?: DesktopPreferences) => Registration;
  isShortcutTaken: (id: DesktopShortcutId) => boolean;
  /** Tells the user in a notification which shortcuts are taken, but only once for the same keys. */
  tellTakenShortcuts: () => void;
  updateDesktopShortcut: (id: unknown, shortcut: unknown, locale?: unknown) => ShortcutUpdate;
  /** Notes that the window's page shows the shortcuts, and whether it is waiting for new keys now. */
  expectRecording: (window: ShellWindow, isRecording?: boolean) => void;
};

export type Registration = { success: boolean; taken: DesktopShortcutId[] };
export type ShortcutUpdate = { message: string; state: SettingsState } & (
  | { success: true; changed: boolean }
  | { success: false }
);

export type ShortcutActionsPart = {
  /** Runs the action of a shortcut, for keys, menus and pages alike. Answers false if nothing was done. */
  runDesktopShortcutAction: (
    id: unknown,
    options?: { noteSlot?: unknown },
  ) => Promise<boolean | Result>;
};

export type AppShortcutsPart = {
  listAppShortcuts: (locale: DesktopLocale) => Promise<AppShortcutSetting[]>;
  /** With null, the shortcut gets its default keys back. */
  updateAppShortcut: (
    id: unknown,
    shortcut: unknown,
    locale?: unknown,
  ) => Promise<{ success: boolean; message: string; state: SettingsState }>;
};

export type MenusPart = {
  getTrayIconPath: () => string;
  formatShortcutLabel: (accelerator: string | null, locale?: unknown) => string;
  setApplicationMenu: () => void;
  createTray: () => void;
  /** Builds the menu anew. Whoever changes something that the menu shows has to call this. */
  refreshTrayMenu: () => void;
};
