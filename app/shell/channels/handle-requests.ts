import type { Requests } from '../../src/bridge/requests';
import type { Shell } from '../main/shell';
import type { DesktopRuntime, ShellWindow, Stop } from '../runtime/desktopRuntime';

/** The shell's answers to requests on these channels. The caller is the window whose page asks. */
export type Handlers<Channels extends keyof Requests = keyof Requests> = {
  [Channel in Channels]: (
    caller: ShellWindow,
    ...payload: Parameters<Requests[Channel]>
  ) => ReturnType<Requests[Channel]> | Promise<ReturnType<Requests[Channel]>>;
};

/** Only the settings window may use these channels, which start other programs, or show and change keys. */
const SETTINGS_ONLY = /^(?:mcp|tavrin-mcp|cloud-task-api):/;

type Answer = (caller: ShellWindow, ...payload: unknown[]) => unknown;

type Deps = Pick<Shell, 'findWindow' | 'isOwnAddress' | 'settingsWindow'> & {
  runtime: Pick<DesktopRuntime, 'channels'>;
};

/**
 * Registers the handlers, and answers a function that removes them. Pages can reach the shell only
 * through them.
 */
export function handleRequests(shell: Deps, handlers: Partial<Handlers>): Stop {
  const stops = Object.entries(handlers).map(([channel, answer]) =>
    shell.runtime.channels.handle(channel, ({ pageId, address, isTopFrame }, ...payload) => {
      const caller = shell.findWindow(pageId);
      // A card may embed a page of another site, which must not reach the user's data.
      if (!caller || !isTopFrame || !shell.isOwnAddress(address)) throw new Error('unknown_sender');
      if (SETTINGS_ONLY.test(channel) && caller !== shell.settingsWindow) {
        return { success: false, error: 'unauthorized' };
      }
      return (answer as Answer)(caller, ...payload);
    }),
  );
  return () => {
    for (const stop of stops) stop();
  };
}
