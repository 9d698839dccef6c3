import type { DesktopCommand } from '../../src/bridge/pushes';
import type { Requests } from '../../src/bridge/requests';
import type { Shell } from '../main/shell';
import { sendCommandToMainWindow } from './commands';
import { type Handlers, handleRequests } from './handle-requests';
import { NOT_READY } from './not-ready';
import { createQuickAddHandlers } from './quick-add';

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
      const handlers: Partial<Handlers<StartChannels>> = {
        ...NOT_READY,
        ...createQuickAddHandlers(shell),
        'widget:open-main'() {
          shell.showMainWindow();
          return { success: true };
        },
      };
      handleRequests(shell, handlers);
    },
  };
}
