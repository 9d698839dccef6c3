import { useEffect, useEffectEvent } from 'react';
import { getDesktopBridge } from '../../bridge/pageHost';
import type { DesktopCommand } from '../../bridge/pushes';
import type { Task, TaskId } from '../../records/task/task';
import type { FocusTimerCommand } from '../../tools/timer/useTimerCommands';
import { parseTaskInput } from '../../utils/dateUtils';
import type { FocusModule } from '../useFocusModule';
import { readTimerCommand } from './readTimerCommand';

type CommandTargets = Pick<FocusModule, 'focusModule' | 'showModule' | 'revealModule'> & {
  addTask: (text: string, fields: Partial<Task>) => void;
  markTaskDone: (id: TaskId) => void;
  commandTimer: (command: FocusTimerCommand) => void;
  openStuckMode: () => void;
};

/** Does what the desktop application asks of its main window. */
export function useDesktopCommands(targets: CommandTargets) {
  const receive = useEffectEvent((command: DesktopCommand) => runCommand(command, targets));
  useEffect(() => getDesktopBridge()?.onDesktopCommand?.((command) => receive(command)), []);
}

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
      return isId(command.taskId) && targets.markTaskDone(command.taskId);
    case 'open-sos':
      return targets.openStuckMode();
  }
  const timerCommand = readTimerCommand(command);
  if (!timerCommand) return;
  targets.revealModule('timer');
  targets.commandTimer(timerCommand);
}

type AddTask = Extract<DesktopCommand, { type: 'add-task' }>;

function addTask({ text: typed, taskId, options }: AddTask, targets: CommandTargets) {
  const { text, date } = parseTaskInput(typeof typed === 'string' ? typed.trim() : '');
  if (!text) return;
  targets.addTask(text, {
    ...(typeof options === 'object' && options),
    ...(date && { dueDate: date }),
    ...(isId(taskId) && { id: taskId }),
  });
}

/** 0 is one. */
function isId(id: TaskId | null | undefined): id is TaskId {
  return id !== undefined && id !== null && id !== '';
}
