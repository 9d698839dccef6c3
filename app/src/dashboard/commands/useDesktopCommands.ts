/*
 * Subscribes to the desktop bridge on mount and passes each command to `runCommand`, which picks a
 * target by its type. A command with a `commandId` is answered, and `isDone` is false only if the
 * result is exactly false, so targets that return nothing count as done. Values are checked at run
 * time despite their types, because a malformed command must change nothing.
 */
import { useEffect, useEffectEvent } from 'react';
import { getDesktopBridge } from '../../bridge/pageHost';
import type { DesktopCommand } from '../../bridge/pushes';
import { withoutCounting } from '../../hooks/useIsLatestUndo';
import type { Task, TaskId } from '../../records/task/task';
import { openDataTab, openStorageMap } from '../../services/openDataTab';
import { isTaken } from '../../services/referencePreviews';
import type { FocusTimerCommand } from '../../tools/timer/useTimerCommands';
import { parseTaskInput } from '../../utils/dateUtils';
import type { ShowModule } from '../useShowModule';
import { readTimerCommand } from './readTimerCommand';

type CommandTargets = Pick<ShowModule, 'focusModule' | 'showModule' | 'revealModule'> & {
  findTask: (id: TaskId) => Task | undefined;
  hasHadTask: (id: TaskId) => boolean;
  addTask: (text: string, fields: Partial<Task>) => boolean;
  markTaskDone: (id: TaskId) => boolean;
  commandTimer: (command: FocusTimerCommand) => void;
  openStuckMode: () => void;
};

/** Carries out the commands that the desktop application sends to its main window. */
export function useDesktopCommands(targets: CommandTargets) {
  const receive = useEffectEvent((command: DesktopCommand | null) => {
    // The user has written this in another window.
    const isDone = withoutCounting(() => runCommand(command, targets)) !== false;
    const commandId = command?.commandId;
    if (commandId) void getDesktopBridge()?.desktopAnswerCommand?.({ commandId, isDone });
  });
  // No dependencies are needed, since `receive` sees the targets of the latest render. What the
  // bridge returns is handed to React as the cleanup.
  useEffect(() => getDesktopBridge()?.onDesktopCommand?.((command) => receive(command)), []);
}

/** Returns false if a change could not be stored. */
function runCommand(command: DesktopCommand | null, targets: CommandTargets) {
  switch (command?.type) {
    case 'focus-brain-dump':
      return targets.focusModule('brainDump');
    case 'focus-board':
      return targets.focusModule('pasteboard');
    case 'focus-calendar':
      return targets.showModule('calendar');
    case 'add-task':
      return addTask(command, targets);
    case 'complete-task':
      return completeTask(command.taskId, targets);
    case 'open-sos':
      return targets.openStuckMode();
    case 'open-storage-map':
      return openStorageMap();
    case 'open-trash':
      return openDataTab('trash');
    case 'show-reference':
      // `void` drops the result, so that it can't turn the answer into a failure.
      return void isTaken(`${command.reference.kind}:preview`, command.reference.sourceId);
  }
  // Null and unknown types get here too. They give no timer command and return undefined, which is
  // answered as done.
  const timerCommand = readTimerCommand(command);
  if (!timerCommand) return;
  targets.revealModule('timer');
  targets.commandTimer(timerCommand);
}

type AddTask = Extract<DesktopCommand, { type: 'add-task' }>;

function addTask({ text: typed, taskId, options }: AddTask, targets: CommandTargets): boolean {
  // Anything but a string counts as empty. If only a date was typed, no text is left, and the
  // command is answered as done without adding a task.
  const { text, date } = parseTaskInput(typeof typed === 'string' ? typed.trim() : '');
  // If the answer to a command got lost, the same command comes again.
  if (!text || (isId(taskId) && targets.hasHadTask(taskId))) return true;
  // Later spreads win: a typed date replaces the one in `options`, and a valid `taskId` replaces
  // an id there. Spreading false or null adds nothing.
  return targets.addTask(text, {
    ...(typeof options === 'object' && options),
    ...(date && { dueDate: date }),
    ...(isId(taskId) && { id: taskId }),
  });
}

function completeTask(id: TaskId, targets: CommandTargets): boolean {
  const task = isId(id) && targets.findTask(id);
  // An unknown task or one already done is a success without a write, so a repeated command gets
  // the same answer. False comes only from `markTaskDone`.
  return !task || task.done || targets.markTaskDone(id);
}

/** 0 is a valid id, so a truthiness test would not do. */
function isId(id: TaskId | null | undefined): id is TaskId {
  return id !== undefined && id !== null && id !== '';
}
