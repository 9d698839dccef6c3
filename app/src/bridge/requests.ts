export type Result<Payload = unknown> =
  ({ success: true } & Payload) | { success: false; error: string };

/** A shortcut that works whichever application is in front. The shell has already put it in words. */
export type DesktopShortcut = {
  id: string;
  title: string;
  description: string;
  /** Null when the action has none. */
  accelerator: string | null;
  label: string;
  defaultAccelerator: string;
  defaultLabel: string;
};

export type SettingsState = {
  language: 'zh-CN' | 'en';
  shortcuts: readonly DesktopShortcut[];
};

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
  'fetch-html-content': (
    url: string,
    options?: Pick<RequestInit, 'cache'> & { headers?: BrowserHeaders },
  ) => string | { error: string };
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
  'desktop:run-shortcut-action': (payload: { id: string }) => boolean | Result;

  'settings:get-state': (payload?: { language?: string }) => Result<SettingsState>;
  'settings:open': (payload?: { tab?: 'general' | 'shortcuts' | 'mcp' }) => Result;
  'settings:update-preferences': (payload: { language: string }) => Result<SettingsState>;
  'settings:update-shortcut': (payload: {
    id: string;
    shortcut: string | null;
    language?: string;
  }) => { success: boolean; message: string; state: SettingsState };

  'widget:set-theme': (payload: { id: string; theme: 'light' | 'dark' }) => Result;
  'widget:set-buttons-visible': (payload: { id: string; visible: boolean }) => Result;
};

export type Operation<Channel extends keyof Requests> = (
  ...payload: Parameters<Requests[Channel]>
) => Promise<ReturnType<Requests[Channel]>>;

/** With any other, a page could use the desktop application to act on other sites. */
type BrowserHeaders = Partial<
  Record<'User-Agent' | 'Accept' | 'Accept-Language' | 'Referer', string>
>;
