import type { Shell } from '../main/shell';
import type { Dialogs, Question } from '../runtime/desktopRuntime';

export type MessageBox = Omit<Question, 'defaultButton' | 'cancelButton'> & {
  defaultId?: number;
  cancelId?: number;
};
/** Answers the index of the button. */
export type ShowMessageBox = (options: MessageBox) => Promise<{ response: number }>;

export type MessageBoxDeps = Pick<Shell, 'mainWindow'> & {
  runtime: { dialogs: Pick<Dialogs, 'ask'> };
};

/** Asks in front of the main window. One that is hidden would hide the question, too. */
export function createMessageBox(shell: MessageBoxDeps): ShowMessageBox {
  return async ({ defaultId, cancelId, ...question }) => {
    const window = shell.mainWindow;
    const isShown = window && !window.isDestroyed() && window.isVisible() && !window.isMinimized();
    const buttons = { defaultButton: defaultId, cancelButton: cancelId };
    const { ask } = shell.runtime.dialogs;
    return { response: await ask({ ...question, ...buttons }, isShown ? window : undefined) };
  };
}
