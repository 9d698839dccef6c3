/*
 * Gathers the shell's answers to page requests into one table and registers them in a single step.
 * Most groups of handlers receive the whole shell, while web pages and board media get just the
 * clock and network function that they use. The commands are created before anything is
 * registered, since their sending functions also become part of the returned object.
 */
import type { Requests } from '../../src/bridge/requests';
import type { ChannelsPart, Shell } from '../main/shell';
import { createMcpHandlers } from '../mcp/mcp-handlers';
import { createNoteHandlers } from '../notes/start-notes';
import { createShortcutHandlers } from '../shortcuts/shortcut-handlers';
import { resolveBilibiliShortUrl } from '../sites/bilibili-short-link';
import { createBoardMedia } from '../sites/board-media';
import { createWebPages } from '../sites/web-pages';
import { createSystemHandlers } from '../system/system-handlers';
import { createTimerNotification } from '../system/timer-notification';
import { createWidgetHandlers } from '../widgets/widget-handlers';
import { createCommands } from './commands';
import { type Handlers, handleRequests } from './handle-requests';
import { createQuickAddHandlers } from './quick-add';
import { createSettingsHandlers } from './settings';

/** All channels but that of the edge dock, which answers it itself. */
type StartChannels = Exclude<keyof Requests, 'edge-dock:action'>;

export function createChannels(shell: Shell): ChannelsPart {
  // The handlers are split off here, so that the spread below hands out the sending functions
  // without them.
  const { handlers: commandHandlers, ...commands } = createCommands(shell);
  return {
    ...commands,

    registerIpcHandlers() {
      const { runtime } = shell;
      const { readBilibiliProgress } = createBoardMedia(runtime.clock);
      // The type demands an answer for each channel in `StartChannels`, so a missing one does not
      // compile. If two of the spread groups named the same channel, the later one would win.
      const handlers: Handlers<StartChannels> = {
        ...commandHandlers,
        ...createSystemHandlers(shell),
        ...createWebPages(runtime.network.fetchPublic, runtime.clock),
        ...createTimerNotification(shell),
        ...createQuickAddHandlers(shell),
        ...createSettingsHandlers(shell),
        ...createWidgetHandlers(shell),
        ...createShortcutHandlers(shell),
        ...createMcpHandlers(shell),
        ...createNoteHandlers(shell),
        'resolve-bilibili-short-url': (_caller, url) =>
          resolveBilibiliShortUrl(url, runtime.network.fetchPublic),
        'board-media:progress': ({ page }, ...player) => readBilibiliProgress(page, ...player),
      };
      handleRequests(shell, handlers);
    },
  };
}
