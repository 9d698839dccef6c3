import type { Pushes } from './pushes';
import type { Operation, Requests } from './requests';

/** What the desktop application does for its pages. Browser and extension have none of it. */
export type DesktopBridge = ReturnType<typeof createDesktopBridge>;

declare global {
  interface Window {
    desktopBridge?: Partial<DesktopBridge>;
  }
}

type Invoke = <Channel extends keyof Requests>(
  channel: Channel,
  ...payload: Parameters<Requests[Channel]>
) => Promise<ReturnType<Requests[Channel]>>;

/** Answers a function that ends the subscription. */
type Subscribe = <Channel extends keyof Pushes>(
  channel: Channel,
  handler: (payload: Pushes[Channel]) => void,
) => () => void;

export function createDesktopBridge(invoke: Invoke, subscribe: Subscribe) {
  return {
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
    onDesktopCommand: push('desktop:command'),
    settingsGetState: request('settings:get-state'),
    settingsOpen: request('settings:open'),
    settingsUpdatePreferences: request('settings:update-preferences'),
    settingsUpdateShortcut: request('settings:update-shortcut'),
    onSettingsState: push('settings:state'),
    widgetSetTheme: request('widget:set-theme'),
    widgetSetButtonsVisible: request('widget:set-buttons-visible'),
    onWidgetCommand: push('widget:command'),
    onWidgetFullscreenChanged: push('widget:fullscreen-changed'),
    onWidgetFullscreenTransition: push('widget:fullscreen-transition'),
  };

  function request<Channel extends keyof Requests>(channel: Channel): Operation<Channel> {
    return (...payload) => invoke(channel, ...payload);
  }

  function push<Channel extends keyof Pushes>(channel: Channel) {
    return (handler: (payload: Pushes[Channel]) => void) =>
      typeof handler === 'function' ? subscribe(channel, handler) : () => {};
  }
}
