import type { DesktopCommand } from '../../src/bridge/pushes';
import { parseTaskInput } from '../../src/utils/dateUtils';
import { isRecord } from '../../src/utils/isRecord';
import { safeReadJson, safeWriteJson } from '../files/json-files';
import type { ShellFiles } from '../files/shell-files';
import type { Shell, WaitingCommandsPart } from '../main/shell';
import type { Clock, Stop } from '../runtime/desktopRuntime';

const SHORTEST_REST_MS = 5000;
/**
 * The longest pause between two tries. After each failed try, the main window tells the user that
 * it has no room.
 */
const LONGEST_REST_MS = 600_000;

type Deps = Pick<Shell, 'isQuitting' | 'deliverCommand'> & {
  files: Pick<ShellFiles, 'waitingCommands'>;
  runtime: { clock: Pick<Clock, 'after'> };
};

/**
 * Commands that the main window could not store yet. They are also kept in a file, in case the
 * application ends.
 */
export function createWaitingCommands(shell: Deps): WaitingCommandsPart {
  const { clock } = shell.runtime;
  const file = shell.files.waitingCommands;
  let waiting: readonly DesktopCommand[] | undefined;
  let isDelivering = false;
  let rest = SHORTEST_REST_MS;
  let stopResting: Stop = () => {};

  function keepCommand(command: DesktopCommand, { isShown = false } = {}): boolean {
    const others = read();
    const isWaiting = store([...others, fixDate(command)]) || !isShown;
    if (!isWaiting) waiting = others;
    rest = SHORTEST_REST_MS;
    void deliverWaitingCommands();
    return isWaiting;
  }

  async function deliverWaitingCommands() {
    if (isDelivering) return;
    isDelivering = true;
    stopResting();
    // There may be room for a later command, so each one is tried.
    for (const command of read()) {
      const isDone = !shell.isQuitting && (await shell.deliverCommand(command)).success;
      if (isDone) store(read().filter((other) => other !== command));
    }
    isDelivering = false;
    if (!read().length || shell.isQuitting) return;
    stopResting = clock.after(rest, () => void deliverWaitingCommands());
    rest = Math.min(2 * rest, LONGEST_REST_MS);
  }

  function read(): readonly DesktopCommand[] {
    if (!waiting) {
      const stored = safeReadJson(file, []);
      waiting = Array.isArray(stored) ? (stored.filter(isRecord) as DesktopCommand[]) : [];
    }
    return waiting;
  }

  function store(commands: readonly DesktopCommand[]): boolean {
    waiting = commands;
    return safeWriteJson(file, commands, { ownerOnly: true });
  }

  return { keepCommand, deliverWaitingCommands, forgetWaitingCommands: () => void store([]) };
}

/** Replaces a date such as "tomorrow" by the day that it meant when it was written. */
function fixDate(command: DesktopCommand): DesktopCommand {
  if (command.type !== 'add-task') return command;
  const { text, date } = parseTaskInput(command.text);
  return date ? { ...command, text, options: { dueDate: date } } : command;
}
