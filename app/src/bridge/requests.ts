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

/** A shortcut that works in every application. Its texts are already in the user's language. */
export type DesktopShortcut = {
  id: string;
  title: string;
  description: string;
  /** Null if the action has no shortcut. */
  accelerator: string | null;
  /** Why the shortcut does not work. */
  problem?: string;
  label: string;
  defaultAccelerator: string;
  defaultLabel: string;
};

/** A shortcut that only works in the application's own pages. */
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

/** The settings that the user can change. `language` is the page's, all others are switches. */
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
  /** Whether the shortcut is a new one. */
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

/** The name that the user gave to a server for tools. */
type ServerName = { name: string };
type McpServers = readonly McpServerListing[];

type WidgetChoice = { id?: string } | undefined;

/**
 * The requests that pages send to the desktop application, by channel, with their answers. Payloads
 * and answers are copied on the way, so they can't contain functions or elements.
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
  /** Reports the result of a `desktop:command`. A command that was not done may be sent again. */
  'desktop:answer-command': (payload: { commandId: string; isDone: boolean }) => void;

  /** `isWaiting`: the main window could not store the task yet, and will get it again. */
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
  'quick-add:keep-text': (payload: { text: string }) => Result;
  'quick-add:cancel': () => Result;
  /** Drops the thoughts that still wait for the main window, and the one that was not sent yet. */
  'quick-add:forget': () => Result;

  'settings:get-state': (payload?: { language?: string }) => Result<SettingsState>;
  'settings:open': (payload?: { tab?: SettingsTab }) => Result;
  'settings:update-preferences': (
    payload: PreferenceChange,
  ) => ({ success: true } & SettingsState) | ({ success: false; error: string } & SettingsState);
  'settings:update-shortcut': (payload: ShortcutChange<string>) => ChangedShortcut;
  'settings:update-app-shortcut': (payload: ShortcutChange<object>) => ChangedShortcut;
  /** Sent when the recording starts, since the page may be busy when the keys are pressed. */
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
    /** Why the configuration was not saved, by the name of the server. */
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
  'widget:open-main': (payload?: { view?: 'storage-map' | 'trash' }) => Result;
  'widget:get-snapshot': () => Result<{ path: string; data: unknown }>;
};

export type Operation<Channel extends keyof Requests> = (
  ...payload: Parameters<Requests[Channel]>
) => Promise<ReturnType<Requests[Channel]>>;

type PageOptions = Pick<RequestInit, 'cache' | 'method'> & {
  headers?: Record<string, string>;
  body?: string;
};
