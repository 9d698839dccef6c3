/*
 * Sends commands to the page of the main window, either without waiting or with a wait for the
 * page's answer. Each sent command gets an id, and a delivery stores its callback under that id in
 * a shared map. The page answers on a channel of its own, whose handler looks the id up there.
 */
import type { DesktopCommand } from '../../src/bridge/pushes';
import type { Result } from '../../src/bridge/requests';
import type { Shell } from '../main/shell';
import type { Clock, ShellWindow } from '../runtime/desktopRuntime';
import { waitForFirst } from '../runtime/waitForFirst';
import { RENDERER_TIMEOUT_MS } from '../storage/renderer-ready';
import { createCommandId } from './command-id';
import type { Handlers } from './handle-requests';

type Deps = Pick<Shell, 'ensureMainWindow' | 'showMainWindow'> & {
  runtime: { clock: Pick<Clock, 'now' | 'after'> };
};

/** How the shell tells the dashboard in the main window what to do. */
export function createCommands(shell: Deps) {
  const { clock } = shell.runtime;
  // Holds the deliveries that still wait. A command sent without waiting has no entry, so an
  // answer to it is ignored, as is one that comes after the wait has ended.
  const answers = new Map<string, (isDone: boolean) => void>();

  // True means that there was a window to send to, not that the page has carried the command out.
  async function sendCommandToMainWindow(command: DesktopCommand, { showWindow = false } = {}) {
    const window = await shell.ensureMainWindow({ showWindow });
    if (window) send(window, command);
    return window !== null;
  }

  async function deliverCommand(command: DesktopCommand): Promise<Result> {
    const window = await shell.ensureMainWindow();
    if (!window) return { success: false, error: 'app_not_ready' };
    const isDone = await waitForFirst<boolean>((settle) => {
      const giveUp = () => settle(false);
      // Nothing is awaited between sending and storing the callback, so the page's answer cannot
      // arrive before its entry exists.
      const commandId = send(window, command);
      answers.set(commandId, settle);
      return [
        () => answers.delete(commandId),
        // When the page is loaded anew, its dashboard forgets the commands that it has not handled
        // yet.
        window.page.onLeave(giveUp),
        window.on('closed', giveUp),
        clock.after(RENDERER_TIMEOUT_MS, giveUp),
      ];
    });
    // Silence and a refusal end alike here: after a timeout the page may still carry the command
    // out, so `not_saved` does not prove that nothing was stored.
    return isDone ? { success: true } : { success: false, error: 'not_saved' };
  }

  function send({ page }: ShellWindow, command: DesktopCommand): string {
    const commandId = createCommandId(clock);
    page.send('desktop:command', { ...command, commandId });
    return commandId;
  }

  const handlers = {
    'desktop:answer-command': (_caller, { commandId, isDone }) => answers.get(commandId)?.(isDone),
    'widget:open-main'(_caller, { view } = {}) {
      if (!view) shell.showMainWindow();
      else sendCommandToMainWindow({ type: `open-${view}` }, { showWindow: true });
      return { success: true };
    },
  } satisfies Partial<Handlers>;

  return { sendCommandToMainWindow, deliverCommand, handlers };
}
