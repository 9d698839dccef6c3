/*
 * Builds the object through which a page talks to the desktop application. Everything rests on two
 * functions passed in: `invoke` carries a request and brings back its answer, `subscribe` delivers
 * the messages of a channel. Each name in the bridge is bound to one channel, whose payload and
 * answer types come from `Requests` or `Pushes`. Channels whose messages must not be lost while
 * the page loads are subscribed to as soon as the bridge is created.
 */
import type { Pushes } from './pushes';
import type { Operation, Requests } from './requests';

/** All functions that the desktop application offers to its pages. Browser and extension have none. */
export type DesktopBridge = ReturnType<typeof createDesktopBridge>;

declare global {
  // Both the bridge and each of its functions may be missing, so a page has to check for a
  // function before it calls it.
  interface Window {
    desktopBridge?: Partial<DesktopBridge>;
  }
}

/**
 * Answers come as promises, although `Requests` declares them as plain return values.
 */
type Invoke = <Channel extends keyof Requests>(
  channel: Channel,
  ...payload: Parameters<Requests[Channel]>
) => Promise<ReturnType<Requests[Channel]>>;

/** Returns a function that ends the subscription. */
type Subscribe = <Channel extends keyof Pushes>(
  channel: Channel,
  handler: (payload: Pushes[Channel]) => void,
) => () => void;

/**
 * `subscribe` must work before this call, because each `holdUntilHeard` below uses it at once.
 */
export function createDesktopBridge(invoke: Invoke, subscribe: Subscribe) {
  return {
    // Drops the promise, so the caller can't wait for the result.
    openExternal: (url: string): void => void invoke('open-external', url),
    clipboardWriteText: request('clipboard:write-text'),
    saveFile: request('save-file'),
    fetchUrlInfo: request('fetch-url-info'),
    fetchHtmlContent: request('fetch-html-content'),
    getAppIcon: request('get-app-icon'),
    resolveBilibiliShortUrl: request('resolve-bilibili-short-url'),
    readBilibiliProgress: request('board-media:progress'),
    showNativeTimerCompleteNotification: request('desktop:notify-timer-complete'),
    desktopRunShortcutAction: request('desktop:run-shortcut-action'),
    onDesktopCommand: holdUntilHeard('desktop:command'),
    desktopAnswerCommand: request('desktop:answer-command'),
    quickAddSubmit: request('quick-add:submit'),
    quickAddComplete: request('quick-add:complete'),
    quickAddHistory: request('quick-add:history'),
    quickAddGetTheme: request('quick-add:get-theme'),
    quickAddSetHeight: request('quick-add:set-height'),
    quickAddKeepText: request('quick-add:keep-text'),
    quickAddCancel: request('quick-add:cancel'),
    quickAddForget: request('quick-add:forget'),
    settingsGetState: request('settings:get-state'),
    settingsOpen: request('settings:open'),
    settingsUpdatePreferences: request('settings:update-preferences'),
    settingsUpdateShortcut: request('settings:update-shortcut'),
    settingsUpdateAppShortcut: request('settings:update-app-shortcut'),
    settingsRecordKeys: request('settings:record-keys'),
    settingsClose: request('settings:close'),
    onSettingsState: push('settings:state'),
    onSettingsSelectTab: holdUntilHeard('settings:select-tab'),
    cloudTaskApiManage: request('cloud-task-api:manage'),
    desktopNotesSend: request('desktop-notes:send'),
    desktopReminderLists: request('desktop-notes:reminder-lists'),
    desktopNotesOpenReminder: request('desktop-notes:open-reminder'),
    mcpGetState: request('mcp:get-state'),
    mcpSaveConfig: request('mcp:save-config'),
    mcpConnect: request('mcp:connect'),
    mcpDisconnect: request('mcp:disconnect'),
    mcpListTools: request('mcp:list-tools'),
    mcpCallTool: request('mcp:call-tool'),
    tavrinMcpTest: request('tavrin-mcp:test'),
    tavrinApiGetSnapshot: request('tavrin-api:get-snapshot'),
    edgeDockAction: request('edge-dock:action'),
    onEdgeDockState: push('edge-dock:state'),
    widgetCreate: request('widget:create'),
    widgetList: request('widget:list'),
    widgetClose: request('widget:close'),
    widgetMinimize: request('widget:minimize'),
    widgetToggleFullscreen: request('widget:toggleFullscreen'),
    widgetSetTheme: request('widget:set-theme'),
    widgetUpdateBounds: request('widget:updateBounds'),
    widgetTogglePin: request('widget:togglePin'),
    widgetSetButtonsVisible: request('widget:set-buttons-visible'),
    widgetOpenMain: request('widget:open-main'),
    widgetGetSnapshot: request('widget:get-snapshot'),
    onWidgetCommand: holdUntilHeard('widget:command'),
    onWidgetFullscreenChanged: push('widget:fullscreen-changed'),
    onWidgetFullscreenTransition: push('widget:fullscreen-transition'),
  };

  // Passes all arguments on in their order: `fetchHtmlContent(url, options)` becomes
  // `invoke('fetch-html-content', url, options)`. If `invoke` rejects, so does the returned
  // promise.
  function request<Channel extends keyof Requests>(channel: Channel): Operation<Channel> {
    return (...payload) => invoke(channel, ...payload);
  }

  // Without a real handler nothing is subscribed, but the caller still gets a function, so it can
  // clean up without a check.
  function push<Channel extends keyof Pushes>(channel: Channel) {
    return (handler: (payload: Pushes[Channel]) => void) =>
      typeof handler === 'function' ? subscribe(channel, handler) : () => {};
  }

  /** Keeps messages until the first subscriber comes, as its code may load after the first message. */
  function holdUntilHeard<Channel extends keyof Pushes>(channel: Channel) {
    // Shared by all subscribers of this channel. Null means that the first one has come and
    // nothing is held any more.
    let held: Pushes[Channel][] | null = [];
    const stopHolding = subscribe(channel, (payload) => void held?.push(payload));
    const listen = push(channel);

    return (handler: (payload: Pushes[Channel]) => void) => {
      // Subscribes the handler before the holding ends, so that no message can fall between the
      // two.
      const stop = listen(handler);
      // A handler that isn't a function must not end the holding, or the held messages would be
      // lost.
      if (held && typeof handler === 'function') {
        const missed = held;
        // Cleared before the handlers run, so that a handler which subscribes another one doesn't
        // hand out the same messages twice.
        held = null;
        stopHolding();
        // Runs in the order of arrival and before the caller gets `stop`, so the handler may be
        // called while it is still being subscribed.
        for (const payload of missed) handler(payload);
      }
      return stop;
    };
  }
}
