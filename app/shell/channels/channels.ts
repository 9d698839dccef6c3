import type { DesktopCommand } from '../../src/bridge/pushes';
import type { Requests } from '../../src/bridge/requests';
import type { Shell } from '../main/shell';
import { createMcpHandlers } from '../mcp/mcp-handlers';
import { createNoteHandlers } from '../notes/start-notes';
import { createShortcutHandlers } from '../shortcuts/shortcut-handlers';
import { resolveBilibiliShortUrl } from '../sites/bilibili-short-link';
import { createBoardMedia } from '../sites/board-media';
import { createWebPages } from '../sites/web-pages';
import { createSystemHandlers } from '../system/system-handlers';
import { createTimerNotification } from '../system/timer-notification';
import { createWidgetHandlers } from '../widgets/widget-handlers';
import { sendCommandToMainWindow } from './commands';
import { type Handlers, handleRequests } from './handle-requests';
import { createQuickAddHandlers } from './quick-add';
import { createSettingsHandlers } from './settings';

/** The edge dock answers its own channel, while it is there. */
type StartChannels = Exclude<keyof Requests, 'edge-dock:action'>;

export type ChannelsPart = {
  /** Answers whether it is there to hear it. With `showWindow`, it comes to the front first. */
  sendCommandToMainWindow: (
    command: DesktopCommand,
    options?: { showWindow?: boolean },
  ) => Promise<boolean>;
  registerIpcHandlers: () => void;
};

export function createChannels(shell: Shell): ChannelsPart {
  return {
    sendCommandToMainWindow: (...command) => sendCommandToMainWindow(shell, ...command),

    registerIpcHandlers() {
      const { runtime } = shell;
      const { readBilibiliProgress } = createBoardMedia(runtime.clock);
      const handlers: Handlers<StartChannels> = {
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
        'widget:open-main'() {
          shell.showMainWindow();
          return { success: true };
        },
      };
      handleRequests(shell, handlers);
    },
  };
}
