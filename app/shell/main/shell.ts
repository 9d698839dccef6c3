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
 * One running application: what is there once in it, and what its parts do for each other. The factory
 * of a part takes a `Pick` of it, with what that part needs, and calls other parts only when something
 * happens. So their order is free, and none imports another. This file imports none of those factories.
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
    /** Of a page that the shell has opened. */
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
  /** Windows then close instead of hiding, and widgets are remembered. */
  isQuitting: boolean;
  /** Ticks on the trackpad, and what is known of notches. */
  haptics: ReturnType<typeof createMacHaptics> | null;
  /** Puts the dock's windows over the menu bar, where the native helper can do that. */
  placeIslandWindow: PlaceIslandWindow | null;
  /** At the edge of the screen, on macOS only. */
  edgeDock: EdgeDock | null;
  /** Ends the snapshots while they are written. */
  tavrinDataSnapshotTimer: Stop | null;
  /** Writes tasks and cards for all that is no page, once the application has started. */
  taskService: TaskService | null;
  /** Makes tasks, cards and reminders of notes, once the task service is there. */
  sendDesktopNote: SendDesktopNote | null;
  /** Through which other programs reach the task service. */
  writeBridge: McpBridge | null;
  /** Starts those that the user lets the application use, once somebody has asked for one. */
  mcpClientManager: McpClientManager | null;
};

export type MainWindowPart = {
  createMainWindow: (options?: { showWindow?: boolean }) => void;
  /** Creates it where there is none. */
  showMainWindow: () => void;
  /** Hides it when it shows, even behind other windows. */
  toggleMainWindowVisibility: () => true;
  hasFocusedMainWindow: () => boolean;
  saveMainWindowState: (window?: ShellWindow | null) => void;
};

export type CommandsPart = {
  /** Answers whether it is there to hear it. With `showWindow`, it comes to the front first. */
  sendCommandToMainWindow: (
    command: DesktopCommand,
    options?: { showWindow?: boolean },
  ) => Promise<boolean>;
  /** For what must not get lost: waits until the main window has stored it, or could not. */
  deliverCommand: (command: DesktopCommand) => Promise<Result>;
};

export type ChannelsPart = CommandsPart & { registerIpcHandlers: () => void };

export type SettingsStatePart = {
  getDesktopSettingsState: (locale?: unknown) => SettingsState;
  /** With the shortcuts of the pages, which stand in page storage. */
  getCompleteSettingsState: (locale?: unknown) => Promise<SettingsState>;
};

export type SettingsWindowPart = {
  /** Brings the one that is open to the front. It shows the tab that was last asked for. */
  createSettingsWindow: (options?: { tab?: unknown }) => ShellWindow;
};

export type WidgetSurfaces = {
  /** Answers whether the widget has a window that hears it. */
  sendCommandToWidget: (id: string, command: WidgetCommand) => boolean;
  syncWidgetLanguage: (locale: unknown) => void;

  /** Null unless the user can see it. */
  getExpandedWidgetByType: (type: WidgetType) => string | null;
  revealWidgetWindow: (id: string) => ShellWindow | null;
  /** Both answer whether it has gone from the screen. */
  collapseWidgetWindow: (id: string) => Promise<boolean>;
  minimizeWidgetWindow: (id: string) => Promise<boolean>;

  /** Each brings its widget or puts it away, or speaks to the main window where that has the focus. */
  openQuickCaptureWidget: () => Promise<boolean>;
  openBoardWidget: () => Promise<boolean>;
  openCalendarWidget: () => Promise<boolean>;
  toggleFocusTimerSurface: () => Promise<boolean>;
};

export type QuickAddWindowPart = {
  /** Closes the one that shows, so that the same keys open and close it. */
  createQuickAddWindow: () => ShellWindow | undefined;
  /** Answers the height that it got, or null where there is no window. */
  setQuickAddWindowHeight: (height: unknown) => number | null;
  saveQuickAddWindowState: () => void;
};

export type WaitingCommandsPart = {
  /**
   * For what the main window could not store, or no page shows any longer. Answers whether it waits:
   * what no file can hold is left to the page that still shows it.
   */
  keepCommand: (command: DesktopCommand, options?: { isShown?: boolean }) => boolean;
  /** Tries until the main window has them all. */
  deliverWaitingCommands: () => Promise<void>;
  /** They were for somebody else, who has left this device. */
  forgetWaitingCommands: () => void;
};

export type UpdateResult = {
  success: boolean;
  /** What the update client has found. */
  result?: unknown;
  error?: unknown;
  /** Nothing was asked. */
  skipped?: true;
};

export type UpdatesPart = {
  initializeAutoUpdater: () => void;
  /** Never throws. Only what the user has asked for is answered by a box. */
  checkForAppUpdates: (options?: { userInitiated?: boolean }) => Promise<UpdateResult>;
};

export type DesktopShortcutsPart = {
  /** Null for a shortcut that is off. */
  getDesktopShortcutAccelerator: (
    id: DesktopShortcutId,
    preferences?: DesktopPreferences,
  ) => string | null;
  /** All that are free. */
  registerGlobalShortcuts: (preferences?: DesktopPreferences) => Registration;
  isShortcutTaken: (id: DesktopShortcutId) => boolean;
  /** In a notification, which comes only once for the same keys. */
  tellTakenShortcuts: () => void;
  updateDesktopShortcut: (id: unknown, shortcut: unknown, locale?: unknown) => ShortcutUpdate;
  /** Its page shows the shortcuts. It waits for new keys now, or may do so later. */
  expectRecording: (window: ShellWindow, isRecording?: boolean) => void;
};

export type Registration = { success: boolean; taken: DesktopShortcutId[] };
export type ShortcutUpdate = { message: string; state: SettingsState } & (
  | { success: true; changed: boolean }
  | { success: false }
);

export type ShortcutActionsPart = {
  /** For keys, menus and pages alike. Answers false when nothing was done. */
  runDesktopShortcutAction: (
    id: unknown,
    options?: { noteSlot?: unknown },
  ) => Promise<boolean | Result>;
};

export type AppShortcutsPart = {
  listAppShortcuts: (locale: DesktopLocale) => Promise<AppShortcutSetting[]>;
  /** With null, it is as it was at first. */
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
  /** The menu shows how things are when it is built, so whoever changes them calls this. */
  refreshTrayMenu: () => void;
};
