import type { Task, TaskId } from '../records/task/task';
import type { CloudTaskApiState, KeyAction } from './cloudTaskApi';
import type { DesktopNotePayload, ReminderLists, SentNote } from './desktopNotes';
import type { EdgeDockActionPayload, EdgeDockAnswer } from './edgeDock';
import type {
  LocalApiState,
  McpSelfTestResult,
  McpServerListing,
  McpServerStatus,
  McpServersConfig,
  SnapshotStatus,
  TavrinMcpState,
} from './mcpServers';
import type { SettingsTab } from './settingsTabs';
import type {
  ListedWidget,
  WidgetBounds,
  WidgetDescriptor,
  WidgetType,
  WidgetWish,
} from './widgets';

export type Result<Payload = unknown> =
  ({ success: true } & Payload) | { success: false; error: string };

/** A shortcut that works whichever application is in front. The shell has already put it in words. */
export type DesktopShortcut = {
  id: string;
  title: string;
  description: string;
  /** Null when the action has none. */
  accelerator: string | null;
  /** Why its keys do nothing. */
  problem?: string;
  label: string;
  defaultAccelerator: string;
  defaultLabel: string;
};

/** A shortcut that works in the application's own pages. */
export type AppShortcutSetting = {
  id: string;
  title: string;
  description: string;
  shortcut: unknown;
  label: string;
  defaultShortcut: object;
  defaultLabel: string;
};

export type SettingsState = {
  language: 'zh-CN' | 'en';
  shortcuts: readonly DesktopShortcut[];
  desktopShortcuts?: readonly DesktopShortcut[];
  appShortcuts?: readonly AppShortcutSetting[];
  preferences?: Readonly<Record<string, unknown>>;
  platform?: string;
};

/** The others are switches of the shell's own settings. */
export type PreferenceChange = {
  launchAtLogin?: boolean;
  openAsHiddenOnLogin?: boolean;
  minimizeToTray?: boolean;
  restoreMainWindow?: boolean;
  restoreWidgets?: boolean;
  widgetsAlwaysOnTop?: boolean;
  mcpAllowWrite?: boolean;
  language?: string;
};

type ShortcutChange<Shortcut> = { id: string; shortcut: Shortcut | null; language?: string };
export type ChangedShortcut = {
  success: boolean;
  /** Whether it is another one than before. */
  changed?: boolean;
  message: string;
  state: SettingsState;
};

export type QuickAddHistory = {
  items: readonly {
    id: TaskId;
    text: string;
    subtasks: Task['subtasks'];
    source: 'active' | 'completed' | 'archived' | 'cancelled';
    updatedAt: string;
  }[];
  recentSearches: readonly { query: string; count: number }[];
};

/** A server of other programs' tools, by the name that the user gave it. */
type ServerName = { name: string };
type McpServers = readonly McpServerListing[];

type WidgetChoice = { id?: string } | undefined;

/**
 * Each channel on which a page asks the shell, with what it takes and answers. All of it is copied
 * on its way, so no function and no element gets across.
 */
export type Requests = {
  'open-external': (url: string) => void;
  'clipboard:write-text': (payload: { text: string }) => Result;
  'save-file': (payload: {
    filename: string;
    content: string;
  }) => Result<{ filePath: string }> | { success: false; canceled: true };

  'fetch-url-info': (url: string) => unknown;
  'fetch-html-content': (url: string, options?: PageOptions) => string | { error: string };
  'get-app-icon': (scheme: string) => string | null;
  'resolve-bilibili-short-url': (url: string) => string;
  'board-media:progress': (
    videoId: string,
    instanceId?: string,
  ) => { currentTime: number; duration: number } | null;

  'desktop:notify-timer-complete': (payload: {
    title: string;
    body: string;
    requireInteraction: boolean;
  }) => { success: boolean };
  'desktop:run-shortcut-action': (payload: { id: string; noteSlot?: number }) => boolean | Result;
  /** By the id of a `desktop:command`. What was not done may come again. */
  'desktop:answer-command': (payload: { commandId: string; isDone: boolean }) => void;

  /** What waits is no task yet: the main window could not store it, and gets it again. */
  'quick-add:submit': (payload: { text: string; taskId?: TaskId }) => Result<{ isWaiting?: true }>;
  'quick-add:complete': (payload: { taskId?: TaskId | null }) => Result;
  'quick-add:history': () => Result<QuickAddHistory>;
  'quick-add:get-theme': () => Result<{
    mode: 'light' | 'dark' | 'auto';
    resolvedTheme: 'light' | 'dark';
  }>;
  'quick-add:set-height': (payload: {
    height: number;
  }) => { success: true; height: number } | { success: false };
  'quick-add:cancel': () => Result;

  'settings:get-state': (payload?: { language?: string }) => Result<SettingsState>;
  'settings:open': (payload?: { tab?: SettingsTab }) => Result;
  'settings:update-preferences': (
    payload: PreferenceChange,
  ) => ({ success: true } & SettingsState) | ({ success: false; error: string } & SettingsState);
  'settings:update-shortcut': (payload: ShortcutChange<string>) => ChangedShortcut;
  'settings:update-app-shortcut': (payload: ShortcutChange<object>) => ChangedShortcut;
  /** Said before the keys are pressed, since the page may be busy then. */
  'settings:record-keys': (payload: { isRecording: boolean }) => Result;
  'settings:close': () => Result;
  'cloud-task-api:manage': (action: Exclude<KeyAction, 'reveal'>) => CloudTaskApiState;

  'desktop-notes:send': (note: DesktopNotePayload) => Result<SentNote>;
  'desktop-notes:reminder-lists': () => Result<ReminderLists>;
  'desktop-notes:open-reminder': (id: string) => Result;

  'mcp:get-state': () => Result<{
    config: McpServersConfig;
    tavrin: TavrinMcpState;
    servers: McpServers;
  }>;
  'mcp:save-config': (payload: { config: unknown }) => {
    success: boolean;
    /** Why nothing was saved, by the name of the server. */
    errors: Readonly<Record<string, string>>;
    config: McpServersConfig;
    servers: McpServers;
  };
  'mcp:connect': (payload: ServerName) => Result<{ status: McpServerStatus; servers: McpServers }>;
  'mcp:disconnect': (payload: ServerName) => Result<{ connected: false; servers: McpServers }>;
  'mcp:list-tools': (payload: ServerName) => Result<{ tools: unknown; servers: McpServers }>;
  'mcp:call-tool': (
    payload: ServerName & { toolName: string; arguments?: object },
  ) => Result<{ result: unknown; servers: McpServers }>;
  'tavrin-mcp:test': (payload?: { language?: string }) => McpSelfTestResult;
  'tavrin-api:get-snapshot': () => {
    success: boolean;
    path: string;
    snapshot: unknown;
    snapshotStatus: SnapshotStatus;
    api: LocalApiState;
  };

  'edge-dock:action': (payload: EdgeDockActionPayload) => EdgeDockAnswer;

  'widget:create': (
    payload: WidgetWish & { type: WidgetType },
  ) => Result<{ widget: WidgetDescriptor; existing?: true }>;
  'widget:list': () => Result<{ widgets: readonly ListedWidget[] }>;
  'widget:close': (payload?: WidgetChoice) => Result;
  'widget:minimize': (payload?: WidgetChoice) => Result;
  'widget:toggleFullscreen': (payload?: WidgetChoice) => Result;
  'widget:set-theme': (payload: { id?: string; theme: 'light' | 'dark' }) => Result;
  'widget:updateBounds': (payload: { id: string; bounds: Partial<WidgetBounds> }) => Result;
  'widget:togglePin': (payload: { id?: string; pinned: boolean }) => Result;
  'widget:set-buttons-visible': (payload: { id?: string; visible: boolean }) => Result;
  'widget:open-main': (payload?: { view?: 'storage-map' }) => Result;
  'widget:get-snapshot': () => Result<{ path: string; data: unknown }>;
};

export type Operation<Channel extends keyof Requests> = (
  ...payload: Parameters<Requests[Channel]>
) => Promise<ReturnType<Requests[Channel]>>;

type PageOptions = Pick<RequestInit, 'cache' | 'method'> & {
  headers?: Record<string, string>;
  body?: string;
};
