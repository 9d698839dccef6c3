/*
 * Holds the latest toggle command in state for the caller to carry out, and sends the caller's
 * receipt back under the same id.
 */
import { useEffect, useState } from 'react';
import { getDesktopBridge } from '../bridge/pageHost';
import { sendEdgeDockAction } from '../bridge/sendEdgeDockAction';
import type { CommandReceipt, FocusTimerCommand } from '../tools/timer/useTimerCommands';

/**
 * The timer's commands from the dock's buttons. The desktop application passes them on, and awaits
 * an answer.
 */
export function useDockTimerCommand() {
  const [command, setCommand] = useState<FocusTimerCommand | null>(null);
  useEffect(() => {
    const stop = getDesktopBridge()?.onDesktopCommand?.((command) => {
      // A command without an id could not be answered, so it is ignored.
      if (command?.type !== 'toggle-focus-timer' || !command.commandId) return;
      const { commandId: id, expiresAt } = command;
      setCommand({ id, action: 'toggle', expiresAt });
    });
    // Sent after subscribing, so that a command that follows this report finds its listener.
    if (stop) void sendEdgeDockAction({ action: 'focus-controls-ready' });
    return stop;
  }, []);
  return { command, acknowledge };
}

function acknowledge({ id, success }: CommandReceipt) {
  if (id) void sendEdgeDockAction({ action: 'focus-command-applied', id, success });
}
