import type { Shell } from '../main/shell';
import type { Dialogs, Question } from '../runtime/desktopRuntime';

type MessageBox = Omit<Question, 'defaultButton' | 'cancelButton'> & {
  defaultId?: number;
  cancelId?: number;
};
/** Answers the index of the chosen button. */
export type ShowMessageBox = (options: MessageBox) => Promise<{ response: number }>;

export type MessageBoxDeps = Pick<Shell, 'mainWindow'> & {
  runtime: { dialogs: Pick<Dialogs, 'ask'> };
};

/**
 * Shows a question in front of the main window. If that is hidden, the question stands alone, or it
 * would be hidden, too.
 */
export function createMessageBox(shell: MessageBoxDeps): ShowMessageBox {
  return async ({ defaultId, cancelId, ...question }) => {
    const window = shell.mainWindow;
    const isShown = window && !window.isDestroyed() && window.isVisible() && !window.isMinimized();
    const buttons = { defaultButton: defaultId, cancelButton: cancelId };
    const { ask } = shell.runtime.dialogs;
    return { response: await ask({ ...question, ...buttons }, isShown ? window : undefined) };
  };
}
