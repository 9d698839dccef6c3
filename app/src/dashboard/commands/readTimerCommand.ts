import type { DesktopCommand, WidgetCommand } from '../../bridge/pushes';
import type { FocusTimerCommand } from '../../tools/timer/useTimerCommands';

/** Turns a command of the desktop application into one for the focus timer. Null for other commands. */
export function readTimerCommand(
  command: DesktopCommand | WidgetCommand | null,
): FocusTimerCommand | null {
  const id = command?.commandId ?? String(Date.now());
  if (command?.type === 'toggle-focus-timer') return { id, action: 'toggle' };
  if (command?.type !== 'start-focus-timer') return null;
  const seconds = Math.round(command.seconds);
  return Number.isFinite(seconds) && seconds > 0 ? { id, action: 'start', seconds } : null;
}
