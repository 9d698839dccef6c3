import type { DesktopCommand } from '../../src/bridge/pushes';
import type { Shell } from '../main/shell';
import type { Clock } from '../runtime/desktopRuntime';

/** Tells the main window what to do, and answers whether it is there to hear it. */
export async function sendCommandToMainWindow(
  { ensureMainWindow, runtime }: Shell,
  command: DesktopCommand,
  { showWindow = false } = {},
): Promise<boolean> {
  const window = await ensureMainWindow({ showWindow });
  window?.page.send('desktop:command', { ...command, commandId: createCommandId(runtime.clock) });
  return window !== null;
}

/** Differs also between two commands of the same millisecond. */
export const createCommandId = ({ now }: Clock): string =>
  `${now()}-${Math.random().toString(36).slice(2, 8)}`;
