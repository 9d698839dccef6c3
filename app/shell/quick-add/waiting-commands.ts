import type { DesktopCommand } from '../../src/bridge/pushes';
import { parseTaskInput } from '../../src/utils/dateUtils';
import { isRecord } from '../../src/utils/isRecord';
import { safeReadJson, safeWriteJson } from '../files/json-files';
import type { Shell } from '../main/shell';

const SHORTEST_REST_MS = 5000;
/** The main window tells its user each time that it has no room. */
const LONGEST_REST_MS = 60_000;

export type WaitingCommandsPart = {
  /** For what the main window could not store, or no page shows any longer. */
  keepCommand: (command: DesktopCommand) => void;
  /** Tries until the main window has them all. */
  deliverWaitingCommands: () => Promise<void>;
};

/** What the main window could not take yet. The file keeps it when the application ends before. */
export function createWaitingCommands(shell: Shell): WaitingCommandsPart {
  const { clock } = shell.runtime;
  const file = shell.files.waitingCommands;
  let waiting: DesktopCommand[] | undefined;
  let isDelivering = false;

  function keepCommand(command: DesktopCommand) {
    store([...read(), fixDate(command)]);
    void deliverWaitingCommands();
  }

  async function deliverWaitingCommands() {
    if (isDelivering) return;
    isDelivering = true;
    let rest = SHORTEST_REST_MS;
    for (let [next] = read(); next && !shell.isQuitting; [next] = read()) {
      const { success } = await shell.deliverCommand(next);
      if (success) {
        store(read().slice(1));
        continue;
      }
      await new Promise<void>((goOn) => clock.after(rest, goOn));
      rest = Math.min(2 * rest, LONGEST_REST_MS);
    }
    isDelivering = false;
  }

  function read(): readonly DesktopCommand[] {
    if (!waiting) {
      const stored = safeReadJson(file, []);
      waiting = Array.isArray(stored) ? (stored.filter(isRecord) as DesktopCommand[]) : [];
    }
    return waiting;
  }

  function store(commands: DesktopCommand[]) {
    waiting = commands;
    safeWriteJson(file, commands, { ownerOnly: true });
  }

  return { keepCommand, deliverWaitingCommands };
}

/** Tomorrow is the day after the one on which it was written. */
function fixDate(command: DesktopCommand): DesktopCommand {
  if (command.type !== 'add-task') return command;
  const { text, date } = parseTaskInput(command.text);
  return date ? { ...command, text, options: { dueDate: date } } : command;
}
