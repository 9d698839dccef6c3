/*
 * Joins a browser, a clock that can be moved on, a played system and a stack of windows into one
 * `DesktopRuntime`, and returns it with a `hand` that acts from outside the shell. Requests from
 * pages arrive in `answer` and go on to the handler that the shell has set for their channel. The
 * window stack is shared: `answer`, the natives, `quit` and `pass` all work on the same array.
 * `quit` takes everything down in a fixed order and ends with the `ended` event.
 */
import { dirname, join } from 'node:path';
import { createEvents } from '../createEvents';
import type {
  ApplicationEvent,
  Channels,
  DesktopRuntime,
  Display,
  Network,
} from '../desktopRuntime';
import { createRequestRules } from '../requestRules';
import { type BrowserOptions, createBrowser } from './chromiumBrowser';
import { createChromiumWindows } from './chromiumWindows';
import { PAGE_FULL_SCREEN } from './pageScript';
import { createPlayedClock } from './playedClock';
import { playNatives } from './playedNatives';
import { createPlayedSystem } from './playedSystem';
import { claimFolder } from './singleInstance';

/**
 * The three left out are made below, since they depend on the handlers, the pages folder and the
 * shared rules.
 */
type ChromiumRuntimeOptions = Omit<BrowserOptions, 'quietFile' | 'answer' | 'rules'> & {
  displays: readonly Display[];
  /** The built pages. */
  pages: string;
  /** The folder of the built server for assistants. */
  mcp: string;
  platform: 'darwin' | 'win32';
  version: string;
  arch: string;
  isPackaged: boolean;
  wasOpenedAtLogin: boolean;
  /** Answers the shell's own requests to other sites. */
  fetch: Network['fetch'];
  fetchPublic: Network['fetchPublic'];
};

/** Runs real pages in Chromium, and plays the system around them. */
export async function createChromiumRuntime(options: ChromiumRuntimeOptions) {
  const events = createEvents<Record<ApplicationEvent | 'ended', []>>();
  const instance = await claimFolder(options.folder, () => events.emit('secondStart'));
  // `browser` is declared further down, so the arrow function looks it up when it is called.
  // Calling it before that declaration has run would throw.
  const { clock, getAhead, pass, hold, stopAll } = createPlayedClock(() => browser.settle());
  const handlers = new Map<string, Parameters<Channels['handle']>[1]>();
  let progress = -1;
  let isQuitting = false;

  const { setLoginItem, ...system } = createPlayedSystem({
    displays: options.displays,
    isDark: options.isDark,
    keyFile: join(options.folder, 'secret-key'),
    onQuit: quit,
  });
  // The browser and the runtime's `network` get the same rules object, so what the shell sets
  // there applies to the requests of pages.
  const rules = createRequestRules();
  const browser = createBrowser({
    ...options,
    rules,
    quietFile: join(options.pages, 'icon48.png'),
    // A page's full screen arrives on a channel of its own and becomes a window event: a truthy
    // first value from page 2 emits `enterPageFullScreen` on window 2. If that window has left the
    // stack, nothing happens.
    answer(sender, channel, payload) {
      if (channel === PAGE_FULL_SCREEN) {
        const event = payload[0] ? 'enterPageFullScreen' : 'leavePageFullScreen';
        stack.find(({ id }) => id === sender.pageId)?.emit(event);
        return;
      }
      const handler = handlers.get(channel);
      if (!handler) throw new Error(`No handler answers requests on ${channel}`);
      return handler(sender, ...payload);
    },
  });
  const { create, stack, whenClosed } = createChromiumWindows(browser, {
    getDisplays: system.runtime.displays.list,
    getAhead,
    onProgress: (fraction) => {
      progress = fraction;
    },
    // While quitting, the last window also empties the stack, but that must not look as if the
    // user had closed it.
    onAllClosed: () => {
      if (!isQuitting) events.emit('allWindowsClosed');
    },
  });

  const folders = {
    data: options.folder,
    pages: options.pages,
    application: dirname(options.pages),
    resources: join(options.folder, 'resources'),
    caches: join(options.folder, 'caches'),
    mcp: options.mcp,
  };
  const natives = playNatives(
    { ...options, ...folders },
    {
      displays: system.runtime.displays,
      findWindow: (id) => stack.find((window) => window.id === id),
    },
  );

  const runtime: DesktopRuntime = {
    ...system.runtime,
    application: {
      name: 'Tavrin',
      version: options.version,
      platform: options.platform,
      arch: options.arch,
      isPackaged: options.isPackaged,
      isStoreBuild: false,
      locale: options.locale,
      scriptRunner: { command: process.execPath },
      loadModule: natives.loadModule,
      wasOpenedAtLogin: () => options.wasOpenedAtLogin,
      setLoginItem,
      claimSingleInstance: () => instance !== null,
      on: (event, listener) => events.on(event, listener),
      quit: () => void quit(),
    },
    folders,
    clock,
    windows: { create },
    channels: {
      // A channel has one handler, so a later call for the same channel replaces the earlier one.
      handle(channel, answer) {
        handlers.set(channel, answer);
        return () => void handlers.delete(channel);
      },
    },
    network: { ...rules.network, fetch: options.fetch, fetchPublic: options.fetchPublic },
  };

  // A second call during a running quit does nothing. If a window refuses to close, the flag is
  // reset, so quitting can be tried again later.
  async function quit() {
    if (isQuitting) return;
    isQuitting = true;
    events.emit('quit');
    // The pages first finish what they were asked to do.
    await browser.settle();
    // Closing takes a window out of `stack`, so the loop runs over a copy. Otherwise it would skip
    // windows.
    for (const window of [...stack]) {
      window.close();
      // A window counts as destroyed as soon as its close is accepted, before its page is gone. If
      // it isn't destroyed here, a listener has cancelled, and the quit stops. Windows closed
      // earlier in the loop stay closed.
      if (window.isDestroyed()) continue;
      isQuitting = false;
      return;
    }
    // The pages are still closing at this point, and the browser has to stay open until they are
    // done.
    await whenClosed();
    await browser.close();
    stopAll();
    instance?.release();
    events.emit('ended');
  }

  return {
    runtime,
    hand: {
      ...system.hand,
      progress: () => progress,
      ticks: natives.ticks,
      activate: () => void events.emit('activate'),
      startAgain: () => void events.emit('secondStart'),
      setDark(dark: boolean) {
        system.hand.setDark(dark);
        void browser.setDark(dark);
      },
      holdTime: hold,
      // The windows are updated afterwards because a page learns the clock's new offset through
      // its window's update.
      async pass(milliseconds: number) {
        await pass(milliseconds);
        for (const window of stack) window.update();
      },
    },
    stack,
    /** Settles when the application has quit. */
    ended: new Promise<void>((resolve) => void events.on('ended', resolve)),
  };
}
