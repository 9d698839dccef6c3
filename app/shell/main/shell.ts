import { parseReferenceUrl } from '../../src/records/reference/referenceLinks';
import { type ChannelsPart, createChannels } from '../channels/channels';
import type { PlaceIslandWindow } from '../dock/dock-state';
import type { EdgeDock } from '../dock/edge-dock';
import { createDesktopPreferences } from '../files/desktop-preferences';
import { getShellFiles, type ShellFiles } from '../files/shell-files';
import type { McpClientManager } from '../mcp/mcp-client-manager';
import { createMenus, type MenusPart } from '../menus/menus';
import type { createMacHaptics } from '../native/mac-haptics';
import type { SendDesktopNote } from '../notes/desktop-note-sender';
import { createQuickAddWindowPart, type QuickAddWindowPart } from '../quick-add/quick-add-window';
import { createWaitingCommands, type WaitingCommandsPart } from '../quick-add/waiting-commands';
import type { DesktopRuntime, ShellWindow, Stop } from '../runtime/desktopRuntime';
import { createSettingsPushes } from '../settings/settings-pushes';
import { createSettingsState, type SettingsStatePart } from '../settings/settings-state';
import { createSettingsWindowPart, type SettingsWindowPart } from '../settings/settings-window';
import { type AppShortcutsPart, createAppShortcuts } from '../shortcuts/app-shortcuts';
import { createDesktopShortcuts, type DesktopShortcutsPart } from '../shortcuts/desktop-shortcuts';
import { createShortcutActions, type ShortcutActionsPart } from '../shortcuts/shortcut-actions';
import { registerSessionInterceptors } from '../sites/site-headers';
import { createRendererStorage } from '../storage/renderer-storage';
import { createDataSnapshot } from '../tasks/data-snapshot';
import type { TaskService } from '../tasks/task-service';
import type { McpBridge } from '../tasks/write-bridge';
import { createDesktopLog, type LogDesktop } from '../texts/desktop-log';
import { createUpdates, type UpdatesPart } from '../updates/updates';
import { createWidgetSurfaces, type WidgetSurfaces } from '../widgets/widget-surfaces';
import { WidgetWindowManager } from '../widgets/widget-window-manager';
import { keepWindows } from '../windows/keep-windows';
import { openExternalSafely } from '../windows/open-external';
import { createShellPages } from '../windows/shell-pages';
import { createMainWindowPart, type MainWindowPart } from './main-window';

/**
 * One running application: what is there once in it, and what its parts do for each other. A part
 * takes it, and calls the others through it, only when something happens. So their order is free, and
 * none imports another.
 */
export type Shell = ShellState &
  ReturnType<typeof createShellPages> &
  ReturnType<typeof createDesktopPreferences> &
  ReturnType<typeof createRendererStorage> &
  ReturnType<typeof createDataSnapshot> &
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
  MenusPart &
  ReturnType<typeof createSettingsPushes> & {
    runtime: DesktopRuntime;
    /** Of a page that the shell has opened. */
    findWindow: (pageId: number) => ShellWindow | undefined;
    files: ShellFiles;
    widgetWindowManager: WidgetWindowManager;
    logDesktop: LogDesktop;
    openExternalSafely: (url: string) => boolean;
    registerSessionInterceptors: () => void;
  };

type ShellState = {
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

export function createShell(platform: DesktopRuntime): Shell {
  const { findWindow, ...windows } = keepWindows(platform.windows);
  const runtime = { ...platform, windows };
  const { application, folders, clock } = runtime;
  const files = getShellFiles(folders.data);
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
  const shell = {
    ...state,
    ...createShellPages(application, folders),
    runtime,
    findWindow,
    files,
    logDesktop: createDesktopLog(files.log, clock),
    openExternalSafely(url: string) {
      const reference = parseReferenceUrl(url);
      if (!reference) return openExternalSafely(url, runtime.openExternal);
      // The user's tasks and cards are here, and perhaps nowhere on the web.
      const command = { type: 'show-reference', reference } as const;
      void shell.sendCommandToMainWindow(command, { showWindow: true });
      return true;
    },
    registerSessionInterceptors: () => registerSessionInterceptors(runtime.network),
  } as Shell;
  return Object.assign(
    shell,
    createDesktopPreferences({
      file: files.preferences,
      setLoginItem: application.setLoginItem,
      views: shell,
    }),
    createRendererStorage({
      clock,
      getMainWindow: () => shell.mainWindow,
      createMainWindow(options) {
        // Who still asks then would keep the application from ending.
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
