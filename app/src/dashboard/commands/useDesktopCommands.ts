import { useEffect, useEffectEvent } from 'react';
import { getDesktopBridge } from '../../bridge/pageHost';
import type { DesktopCommand } from '../../bridge/pushes';
import type { Task, TaskId } from '../../records/task/task';
import { parseTaskInput } from '../../utils/dateUtils';
import type { FocusModule } from '../useFocusModule';

/** The focus timer applies each id once. */
export type TimerCommand = { id: string; action: 'toggle' | 'start'; seconds?: number };

type CommandTargets = Pick<FocusModule, 'focusModule' | 'showModule' | 'revealModule'> & {
  addTask: (text: string, fields: Partial<Task>) => void;
  markTaskDone: (id: TaskId) => void;
  commandTimer?: (command: TimerCommand) => void;
  openStuckMode?: () => void;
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
      return targets.openStuckMode?.();
    case 'toggle-focus-timer':
      return commandTimer({ action: 'toggle' });
    case 'start-focus-timer': {
      const seconds = Math.round(command.seconds);
      return Number.isFinite(seconds) && seconds > 0 && commandTimer({ action: 'start', seconds });
    }
  }

  function commandTimer(request: Omit<TimerCommand, 'id'>) {
    targets.revealModule('timer');
    targets.commandTimer?.({ id: command?.commandId ?? String(Date.now()), ...request });
  }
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
