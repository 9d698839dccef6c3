import type { DesktopCommand } from '../../src/bridge/pushes';
import type { Result } from '../../src/bridge/requests';
import { parseTaskInput } from '../../src/utils/dateUtils';
import type { Shell } from '../main/shell';
import { getQuickAddHistory } from '../quick-add/quick-add-history';
import type { Clock, DesktopRuntime, ShellWindow } from '../runtime/desktopRuntime';
import { resolveDesktopTheme } from '../windows/themes';
import type { Handlers } from './handle-requests';

type Deps = Pick<
  Shell,
  | 'isQuitting'
  | 'deliverCommand'
  | 'keepCommand'
  | 'forgetWaitingCommands'
  | 'readRendererJsonStorage'
  | 'readRendererStorageItem'
  | 'setQuickAddWindowHeight'
  | 'dismissQuickAdd'
  | 'keepQuickAddText'
  | 'saveQuickAddWindowState'
> & {
  runtime: Pick<DesktopRuntime, 'appearance'> & { clock: Pick<Clock, 'now'> };
};

/** Requests of the quick-add window. The main window stores the tasks, and may stay hidden. */
export function createQuickAddHandlers(shell: Deps) {
  async function deliver(
    caller: ShellWindow,
    command: DesktopCommand,
  ): Promise<Result<{ isWaiting?: true }>> {
    const answer = await shell.deliverCommand(command);
    if (answer.success) return answer;
    // The main window may still store the task later. If the user typed it again, it would be there
    // twice.
    const isUnsaved = command.type === 'add-task' && answer.error === 'not_saved';
    // The quick-add page shows a task that was not stored, but only as long as its window is open.
    const isShown = !caller.isDestroyed() && !shell.isQuitting;
    const isWaiting = (isUnsaved || !isShown) && shell.keepCommand(command, { isShown });
    return isWaiting ? { success: true, isWaiting } : answer;
  }

  return {
    async 'quick-add:submit'(caller, { text, taskId }) {
      const task = typeof text === 'string' ? text.trim() : '';
      // A date without any other text makes no task.
      if (!parseTaskInput(task).text) return { success: false, error: 'empty_text' };
      return deliver(caller, { type: 'add-task', text: task, taskId });
    },
    async 'quick-add:complete'(caller, { taskId }) {
      // 0 is a valid id, so a truthiness test would refuse a real task.
      if (taskId == null || taskId === '') return { success: false, error: 'missing_task_id' };
      return deliver(caller, { type: 'complete-task', taskId });
    },
    'quick-add:history': async () => ({
      success: true,
      ...(await getQuickAddHistory(shell.readRendererJsonStorage, shell.runtime.clock.now())),
    }),
    'quick-add:set-height'(_caller, { height }) {
      const given = shell.setQuickAddWindowHeight(height);
      return given === null ? { success: false } : { success: true, height: given };
    },
    async 'quick-add:get-theme'() {
      const stored = await shell.readRendererStorageItem('nefo-darkmode-v3', 'light');
      const mode = MODES.find((known) => known === stored) ?? 'light';
      const resolvedTheme = resolveDesktopTheme(mode, shell.runtime.appearance.isDark());
      return { success: true, mode, resolvedTheme };
    },
    'quick-add:keep-text'(_caller, { text }) {
      shell.keepQuickAddText(text);
      return { success: true };
    },
    'quick-add:cancel'() {
      shell.dismissQuickAdd();
      return { success: true };
    },
    'quick-add:forget'() {
      shell.forgetWaitingCommands();
      shell.dismissQuickAdd();
      shell.saveQuickAddWindowState();
      return { success: true };
    },
  } satisfies Partial<Handlers>;
}

const MODES = ['light', 'dark', 'auto'] as const;
