import { createDesktopBridge } from '../../../src/bridge/desktopBridge';

/** What the shell tells a page about its window, since the browser doesn't know it. */
export type PageState = {
  isHidden: boolean;
  /** How far the page's clock is moved on, in milliseconds. */
  ahead: number;
};

/** On this channel a page tells that one of its players fills the screen, or no longer does. */
export const PAGE_FULL_SCREEN = 'page:full-screen';

declare global {
  interface Window {
    /** Sends a request from the page to the shell. */
    tavrinInvoke: (channel: string, ...payload: unknown[]) => Promise<never>;
    /** What the shell calls in the page. */
    tavrinHost?: {
      push: (channel: string, payload: unknown) => void;
      setState: (state: PageState) => void;
    };
  }
}

/** Runs in every page before its own scripts. Pages in frames get no bridge. */
export function installPage({ platform, ...initial }: PageState & { platform: string }) {
  if (window !== window.top) return;
  const listeners = new Set<{ channel: string; handler: (payload: never) => void }>();
  let state = { isHidden: false, ahead: 0 };

  window.desktopBridge = createDesktopBridge(
    (channel, ...payload) => window.tavrinInvoke(channel, ...payload),
    (channel, handler) => {
      const listener = { channel, handler };
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  );
  window.tavrinHost = {
    push(channel, payload) {
      for (const listener of [...listeners]) {
        if (listener.channel === channel) listener.handler(payload as never);
      }
    },
    setState,
  };

  document.addEventListener('fullscreenchange', () => {
    void window.tavrinInvoke(PAGE_FULL_SCREEN, document.fullscreenElement !== null);
  });

  // The browser reports each of its pages as visible, and the real system of this machine.
  Object.defineProperties(document, {
    hidden: { get: () => state.isHidden },
    visibilityState: { get: () => (state.isHidden ? 'hidden' : 'visible') },
  });
  Object.defineProperty(navigator, 'platform', { value: platform });
  setState(initial);

  function setState(next: PageState) {
    const old = state;
    state = next;
    if (next.ahead !== old.ahead) moveClock(next.ahead);
    if (next.isHidden !== old.isHidden) document.dispatchEvent(new Event('visibilitychange'));
  }
}

const MachineDate = Date;

function moveClock(ahead: number) {
  const now = () => MachineDate.now() + ahead;
  window.Date = new Proxy(MachineDate, {
    construct: (_date, given, target) =>
      Reflect.construct(MachineDate, given.length ? given : [now()], target),
    get: (date, name) => (name === 'now' ? now : Reflect.get(date, name)),
  });
}
